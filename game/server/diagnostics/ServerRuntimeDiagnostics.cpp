#include "game/server/diagnostics/ServerRuntimeDiagnostics.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/server/diagnostics/NetServerStatusEventListener.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

using engine::Log;
using engine::Time;

namespace
{

const engine::Registration<ServerRuntimeDiagnostics>
    SERVER_RUNTIME_DIAGNOSTICS_REGISTRATION("ServerRuntimeDiagnostics");

constexpr double REPORT_INTERVAL = 2.0;

// Whole milliseconds. The extreme values of an empty window are clamped to the range of int.
int ToMilliseconds(double inSeconds)
{
	if (std::isnan(inSeconds))
	{
		return 0;
	}
	return static_cast<int>(
	    std::clamp<double>(inSeconds * 1000.0, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

std::string MillisecondsText(double inSeconds)
{
	char text[32];
	std::snprintf(text, sizeof(text), "%.2f", inSeconds * 1000.0);
	return text;
}

} // namespace

void ServerRuntimeDiagnostics::Describe(engine::TypeDescription& outType)
{
	outType.Field("EnableLogging", &ServerRuntimeDiagnostics::m_EnableLogging);
	outType.Field("LogAbnormalities", &ServerRuntimeDiagnostics::m_LogAbnormalities);
	outType.Field("EnableTimeLogging", &ServerRuntimeDiagnostics::m_EnableTimeLogging);
	outType.Field("AbnormalDtLoggingInterval", &ServerRuntimeDiagnostics::m_AbnormalDtLoggingInterval);
	outType.Field("AbnormalCounterLoggingInterval", &ServerRuntimeDiagnostics::m_AbnormalCounterLoggingInterval);
}

void ServerRuntimeDiagnostics::Window::Add(double inSeconds)
{
	Sum += inSeconds;
	++Count;
	Min = std::min(Min, static_cast<float>(inSeconds));
	Max = std::max(Max, static_cast<float>(inSeconds));
}

void ServerRuntimeDiagnostics::HandleStarted()
{
	if (!NetworkingUtilities::IsServer())
	{
		Holder().Destroy();
		return;
	}
	m_StartTimestamp = m_UpdateTimestamp = m_FixedUpdateTimestamp = Time::Real();
	StartTask(Report());
}

engine::Task ServerRuntimeDiagnostics::Report()
{
	while (true)
	{
		NetServerStatusEventListener::SendServerStatusEvent(
		    {ToMilliseconds(m_FixedUpdates.Min), ToMilliseconds(m_FixedUpdates.Max), m_LastFixedBeforeUpdateCounter,
		     ToMilliseconds(m_Updates.Min), ToMilliseconds(m_Updates.Max), ToMilliseconds(m_Updates.Average())});
		m_FixedUpdates = {};
		m_Updates = {};
		co_await engine::Seconds(REPORT_INTERVAL);
	}
}

void ServerRuntimeDiagnostics::HandlePhysicsStep()
{
	++m_FixedBeforeUpdateCounter;
	LogTimes("fixed step", m_StartTimestamp);
	m_FixedUpdateTimestamp = Time::Real();
}

// The steps of a frame run back to back, so each counts as an equal part of the time since the last frame.
void ServerRuntimeDiagnostics::AddFixedSteps(double inFrameSeconds)
{
	const double length = inFrameSeconds / std::max(m_FixedBeforeUpdateCounter, 1);
	for (int i = 0; i < m_FixedBeforeUpdateCounter; ++i)
	{
		++m_FixedUpdateCounter;
		m_FixedUpdates.Add(length);
		if (m_EnableLogging && m_FixedUpdateCounter % LoggingModulo == 0)
		{
			Log::Information("SRD: fixed dt " + MillisecondsText(length) + " ms, on average " +
			                 MillisecondsText(m_FixedUpdates.Average()) + " ms");
		}
	}
}

void ServerRuntimeDiagnostics::HandleUpdate()
{
	const double now = Time::Real();
	const double length = now - m_UpdateTimestamp;
	AddFixedSteps(length);
	++m_UpdateCounter;
	m_Updates.Add(length);
	if (m_EnableLogging && m_UpdateCounter % LoggingModulo == 0)
	{
		Log::Information("SRD: dt " + MillisecondsText(length) + " ms, on average " +
		                 MillisecondsText(m_Updates.Average()) + " ms, fixed steps before it " +
		                 std::to_string(m_FixedBeforeUpdateCounter));
	}
	m_LastFixedBeforeUpdateCounter = m_FixedBeforeUpdateCounter;
	if (m_LogAbnormalities)
	{
		LogAbnormalStepCount();
		LogAbnormalDt("Abnormal Update Dt: ", length, AbnormalUpdateDeltaTimeMS, m_LastUpdateAbnormalLogging);
	}
	m_FixedBeforeUpdateCounter = 0;
	LogTimes("frame", m_StartTimestamp);
	LogTimes("frame since the last fixed step", m_FixedUpdateTimestamp);
	m_UpdateTimestamp = now;
}

void ServerRuntimeDiagnostics::HandleLateUpdate()
{
	LogTimes("late phase", m_StartTimestamp);
	LogTimes("late phase since its frame's start", m_UpdateTimestamp);
}

void ServerRuntimeDiagnostics::LogAbnormalStepCount()
{
	const bool isAbnormal = m_FixedBeforeUpdateCounter == 0 || m_FixedBeforeUpdateCounter > 3;
	const bool isDue = m_LastCounterAbnormalLogging == 0.0 ||
	                   Time::Now() - m_LastCounterAbnormalLogging > m_AbnormalCounterLoggingInterval;
	if (isAbnormal && isDue)
	{
		m_LastCounterAbnormalLogging = Time::Now();
		Log::Warning("SRD: Abnormal FixedBeforeUpdateCounter: " + std::to_string(m_FixedBeforeUpdateCounter));
	}
}

void ServerRuntimeDiagnostics::CheckFixedUpdateDt(double inSeconds)
{
	LogAbnormalDt("Abnormal FixedUpdate Dt: ", inSeconds, AbnormalFixedUpdateDeltaTimeMS,
	              m_LastFixedUpdateAbnormalLogging);
}

void ServerRuntimeDiagnostics::LogAbnormalDt(const char* inWhat, double inSeconds, double inLimitMS,
                                             double& outLastLogging) const
{
	const bool isDue = outLastLogging == 0.0 || Time::Now() - outLastLogging >= m_AbnormalDtLoggingInterval;
	if (inSeconds * 1000.0 > inLimitMS && isDue)
	{
		outLastLogging = Time::Now();
		Log::Warning(inWhat + MillisecondsText(inSeconds) + " ms (Logged every " +
		             std::to_string(static_cast<int>(m_AbnormalDtLoggingInterval)) + " s)");
	}
}

void ServerRuntimeDiagnostics::LogTimes(const char* inWhat, double inSince) const
{
	if (m_EnableTimeLogging)
	{
		Log::Information("SRD: " + std::string(inWhat) + ": " + MillisecondsText(Time::Real() - inSince) +
		                 " ms real time, game time " + std::to_string(Time::Now()));
	}
}
