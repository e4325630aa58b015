#include "game/hud/status/MetricsHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/ui/Label.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/services/BackendService.h"
#include "game/core/scene/BuildInformation.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/TextValues.h"
#include "game/menus/widgets/ShowFPS.h"
#include "game/server/diagnostics/NetServerInfoEventListener.h"
#include "game/server/diagnostics/NetServerProfilerEventListener.h"
#include "game/server/diagnostics/NetServerStatusEventListener.h"

#include <algorithm>
#include <cstdio>

namespace
{

const engine::Registration<MetricsHUD> METRICS_REGISTRATION("MetricsHUD");

constexpr float SECONDS_BETWEEN_ROWS = 0.5f;
constexpr double BITS_PER_KILOBYTE = 8.0 * 1024.0;
constexpr const char* MILLISECONDS = " ms";

bool IsRecent(double inTimestamp)
{
	return inTimestamp >= 0.0 && engine::Time::Now() - inTimestamp < MetricsHUD::NoUpdateTimeout;
}

void Write(engine::Label* outText, std::string inLabel, bool inIsFine)
{
	if (outText != nullptr)
	{
		outText->SetText(inIsFine ? std::move(inLabel) : "<color=red>" + inLabel + "</color>");
	}
}

} // namespace

void MetricsHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Row1Text", &MetricsHUD::m_Row1Text);
	outType.Field("m_Row2Text", &MetricsHUD::m_Row2Text);
	outType.Field("m_FixedMin", &MetricsHUD::m_FixedMin);
	outType.Field("m_FixedMax", &MetricsHUD::m_FixedMax);
	outType.Field("m_FixedBeforeUpdate", &MetricsHUD::m_FixedBeforeUpdate);
	outType.Field("m_UpdateMin", &MetricsHUD::m_UpdateMin);
	outType.Field("m_UpdateMax", &MetricsHUD::m_UpdateMax);
	outType.Field("m_UpdateAverage", &MetricsHUD::m_UpdateAverage);
	outType.Field("m_UpdateProfilerMin", &MetricsHUD::m_UpdateProfilerMin);
	outType.Field("m_UpdateProfilerMax", &MetricsHUD::m_UpdateProfilerMax);
	outType.Field("m_FixedUpdateProfilerMin", &MetricsHUD::m_FixedUpdateProfilerMin);
	outType.Field("m_FixedUpdateProfilerMax", &MetricsHUD::m_FixedUpdateProfilerMax);
	outType.Field("m_LateUpdateProfilerMin", &MetricsHUD::m_LateUpdateProfilerMin);
	outType.Field("m_LateUpdateProfilerMax", &MetricsHUD::m_LateUpdateProfilerMax);
	outType.Field("m_CameraUpdateProfilerMin", &MetricsHUD::m_CameraUpdateProfilerMin);
	outType.Field("m_CameraUpdateProfilerMax", &MetricsHUD::m_CameraUpdateProfilerMax);
}

void MetricsHUD::HandleCreated()
{
	m_FPS = engine::FindComponent<ShowFPS>();
	m_ServerStatus = engine::FindComponent<NetServerStatusEventListener>();
	m_ServerProfiler = engine::FindComponent<NetServerProfilerEventListener>();
}

// --- Rows ---

void MetricsHUD::HandlePhysicsStep()
{
	const engine::Connection* server = engine::Network::Server();
	if (server != nullptr && NetworkingUtilities::IsMultiplayerRunning())
	{
		m_ServerPingNetwork = std::max(m_ServerPingNetwork, server->Ping());
		m_CommandPing = std::max(m_CommandPing, CommandDiff);
	}
}

engine::Task MetricsHUD::ShowRows()
{
	while (NetServerInfoEventListener::ServerVersion() == "Unknown")
	{
		co_await engine::NextFrame();
	}
	m_Row1Text->SetText(SvnRevisionLoader::LoadRevisionFromResource() + " | " +
	                    NetServerInfoEventListener::ServerVersion() + " | " + PlayFabLobby::CurrentLobbyID + " | " +
	                    BackendService::Current().TitleId());
	std::string fps;
	while (IsEnabled())
	{
		fps = m_FPS ? m_FPS->GetFPS() : fps;
		ShowConnection(fps);
		SetServerStatus();
		co_await engine::Seconds(SECONDS_BETWEEN_ROWS);
	}
}

void MetricsHUD::ShowConnection(const std::string& inFps)
{
	const engine::Connection* server = engine::Network::Server();
	if (server == nullptr || !engine::Network::IsClient())
	{
		return;
	}
	char text[128];
	std::snprintf(text, sizeof(text), "%s | Ping: %.0f | IN: %.2f | OUT: %.2f", inFps.c_str(),
	              static_cast<double>(m_ServerPingNetwork) * 1000.0, server->BitsPerSecondIn() / BITS_PER_KILOBYTE,
	              server->BitsPerSecondOut() / BITS_PER_KILOBYTE);
	m_Row2Text->SetText(text);
	m_ServerPingNetwork = 0.0f;
}

// --- Server statistics ---

bool MetricsHUD::HasServerStatusBeenUpdatedLately() const
{
	return m_ServerStatus && IsRecent(m_ServerStatus->LastUpdateTimestamp());
}

bool MetricsHUD::HasServerProfileStatusBeenUpdatedLately() const
{
	return m_ServerProfiler && IsRecent(m_ServerProfiler->LastUpdateTimestamp());
}

void MetricsHUD::ColorForMax(engine::Label* outText, int inValue, int inMax, const std::string& inPrefix,
                             const std::string& inSuffix, int inMin)
{
	Write(outText, inPrefix + std::to_string(inValue) + inSuffix, inValue <= inMax && inValue >= inMin);
}

void MetricsHUD::ColorForMax(engine::Label* outText, float inValue, float inMax, const std::string& inPrefix,
                             const std::string& inSuffix, float inMin)
{
	Write(outText, inPrefix + DataParsing::FloatToText(inValue) + inSuffix, inValue <= inMax && inValue >= inMin);
}

void MetricsHUD::HideLabel(engine::Label* outText)
{
	if (outText != nullptr)
	{
		outText->SetText("");
	}
}

void MetricsHUD::HideServerStatusLabels()
{
	for (const engine::Ref<engine::Label>* label :
	     {&m_FixedMin, &m_FixedMax, &m_FixedBeforeUpdate, &m_UpdateMin, &m_UpdateMax, &m_UpdateAverage})
	{
		HideLabel(label->Get());
	}
}

void MetricsHUD::HideServerProfilerLabels()
{
	for (const engine::Ref<engine::Label>* label :
	     {&m_UpdateProfilerMin, &m_UpdateProfilerMax, &m_FixedUpdateProfilerMin, &m_FixedUpdateProfilerMax,
	      &m_LateUpdateProfilerMin, &m_LateUpdateProfilerMax, &m_CameraUpdateProfilerMin, &m_CameraUpdateProfilerMax})
	{
		HideLabel(label->Get());
	}
}

void MetricsHUD::SetServerStatus()
{
	if (!HasServerStatusBeenUpdatedLately())
	{
		HideServerStatusLabels();
		return;
	}
	const NetServerStatusEventListener::Values& status = m_ServerStatus->Latest();
	ColorForMax(m_FixedMin.Get(), status.FixedMin, 40, "FMin: ", MILLISECONDS, 25);
	ColorForMax(m_FixedMax.Get(), status.FixedMax, 40, "FMax: ", MILLISECONDS, 25);
	ColorForMax(m_FixedBeforeUpdate.Get(), status.FixedBeforeUpdate, 3, "FbU: ", "", 1);
	ColorForMax(m_UpdateMin.Get(), status.UpdateMin, 40, "UMin: ", MILLISECONDS, 0);
	ColorForMax(m_UpdateMax.Get(), status.UpdateMax, 40, "UMax: ", MILLISECONDS, 0);
	ColorForMax(m_UpdateAverage.Get(), status.UpdateAverage, 40, "UAvg: ", MILLISECONDS, 0);
	if (!HasServerProfileStatusBeenUpdatedLately())
	{
		HideServerProfilerLabels();
		return;
	}
	const NetServerProfilerEventListener::Values& profile = m_ServerProfiler->Latest();
	const struct
	{
		engine::Label* Text;
		float Value;
		const char* Prefix;
	} labels[] = {{m_UpdateProfilerMin.Get(), profile.UpdateMin, "UPMin: "},
	              {m_UpdateProfilerMax.Get(), profile.UpdateMax, "UPMax: "},
	              {m_FixedUpdateProfilerMin.Get(), profile.FixedUpdateMin, "FPMin: "},
	              {m_FixedUpdateProfilerMax.Get(), profile.FixedUpdateMax, "FPMax: "},
	              {m_LateUpdateProfilerMin.Get(), profile.LateUpdateMin, "LPMin: "},
	              {m_LateUpdateProfilerMax.Get(), profile.LateUpdateMax, "LPMax: "},
	              {m_CameraUpdateProfilerMin.Get(), profile.CameraUpdateMin, "CPMin: "},
	              {m_CameraUpdateProfilerMax.Get(), profile.CameraUpdateMax, "CPMax: "}};
	for (const auto& label : labels)
	{
		ColorForMax(label.Text, label.Value, 10.0f, label.Prefix, MILLISECONDS, 0.0f);
	}
}
