#include "game/server/diagnostics/ServerRuntimeProfiler.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/server/diagnostics/NetServerProfilerEventListener.h"

#include <algorithm>

using engine::Log;
using engine::Profiler;

namespace
{

const engine::Registration<ServerRuntimeProfiler> SERVER_RUNTIME_PROFILER_REGISTRATION("ServerRuntimeProfiler");

constexpr double PROFILE_INTERVAL = 2.0; // seconds

std::string NameOf(int inPhase)
{
	return std::string(engine::EnumName(static_cast<Profiler::Phase>(inPhase)));
}

} // namespace

void ServerRuntimeProfiler::Describe(engine::TypeDescription& outType)
{
	outType.Field("LogTimes", &ServerRuntimeProfiler::m_LogTimes);
	outType.Field("LogMinMax", &ServerRuntimeProfiler::m_LogMinMax);
	outType.Field("ProfilerEnabled", &ServerRuntimeProfiler::m_ProfilerEnabled);
}

void ServerRuntimeProfiler::HandleStarted()
{
	if (!NetworkingUtilities::IsServer())
	{
		Holder().Destroy();
		return;
	}
	StartTask(Report());
	if (m_ProfilerEnabled)
	{
		Log::Information("SRP: Enabling profiler.");
		Profiler::SetLogFile("profiler.log");
		Profiler::SetLogging(true);
		Profiler::SetEnabled(true);
	}
}

void ServerRuntimeProfiler::HandleUpdate()
{
	std::string line = "SRP:";
	for (int i = 0; i < Profiler::PHASE_COUNT; ++i)
	{
		Range& phase = m_Phases[static_cast<std::size_t>(i)];
		phase.Latest = static_cast<float>(Profiler::Milliseconds(static_cast<Profiler::Phase>(i)));
		phase.Min = std::min(phase.Min, phase.Latest);
		phase.Max = std::max(phase.Max, phase.Latest);
		if (m_LogTimes)
		{
			line += " " + NameOf(i) + " " + std::to_string(phase.Latest) + " ms";
		}
	}
	if (m_LogTimes)
	{
		Log::Information(line);
	}
}

engine::Task ServerRuntimeProfiler::Report()
{
	while (true)
	{
		const Range& update = m_Phases[Profiler::UPDATE];
		const Range& fixedUpdate = m_Phases[Profiler::PHYSICS_STEP];
		const Range& lateUpdate = m_Phases[Profiler::LATE_UPDATE];
		const Range& camera = m_Phases[Profiler::CAMERA];
		NetServerProfilerEventListener::SendServerProfilingEvent({update.Min, update.Max, fixedUpdate.Min,
		                                                          fixedUpdate.Max, lateUpdate.Min, lateUpdate.Max,
		                                                          camera.Min, camera.Max});
		if (m_LogMinMax)
		{
			std::string line = "SRP:";
			for (int i = 0; i < Profiler::PHASE_COUNT; ++i)
			{
				const Range& phase = m_Phases[static_cast<std::size_t>(i)];
				line += " " + NameOf(i) + " " + std::to_string(phase.Min) + " to " + std::to_string(phase.Max) + " ms";
			}
			Log::Information(line);
		}
		m_Phases = {};
		co_await engine::Seconds(PROFILE_INTERVAL);
	}
}
