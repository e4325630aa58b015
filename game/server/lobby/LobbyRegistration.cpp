#include "game/server/lobby/LobbyRegistration.h"

#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Network.h"
#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/player/PlayFabDataLoader.h"
#include "game/backend/services/BackendService.h"
#include "game/defs/match/GameMode.h"
#include "game/server/diagnostics/RegionResolutionHandler.h"
#include "game/server/roster/ClientManager.h"

#include <chrono>
#include <thread>

using engine::Log;

namespace
{

const engine::Registration<LobbyRegistration> LOBBY_REGISTRATION("LobbyRegistration");

// Real time, because matchmaking drops a server after three missed heartbeats, however slowly the game runs.
constexpr double HEARTBEAT_INTERVAL = 5.0;
constexpr double UNREGISTER_TIMEOUT = 2.0;
constexpr int UNKNOWN_LOBBY = 404;
constexpr int REFUSED = 403;

} // namespace

bool LobbyRegistration::IsUsed()
{
	return !BackendService::Current().Address().empty() && !NMMServerSettings::SecretKey.empty();
}

void LobbyRegistration::HandleCreated()
{
	s_Instance = this;
}

void LobbyRegistration::HandleStarted()
{
	StartTask(KeepRegistered());
}

engine::Task LobbyRegistration::KeepRegistered()
{
	engine::Until isReady(
	    [] { return IsUsed() && PlayFabDataLoader::IsDataLoaded() && engine::Network::LocalEndPoint().Port != 0; });
	co_await isReady;
	const engine::TaskHandle region = StartTask(RegionResolutionHandler::Resolve({}));
	co_await region;
	while (!m_IsClosed)
	{
		co_await Register();
		if (m_IsOpen)
		{
			co_await SendHeartbeats();
		}
		else
		{
			co_await engine::RealSeconds(HEARTBEAT_INTERVAL);
		}
	}
}

engine::Task LobbyRegistration::Register()
{
	const auto result = std::make_shared<NMMRegisterServerResultHolder>();
	NMMServerSettings::TitleId = BackendService::Current().TitleId();
	NMMServerSettings::Region = GameDefs::GameMode::Region();
	NMMServerSettings::HostPort = std::to_string(engine::Network::LocalEndPoint().Port);
	// Without a game mode: the first players choose it.
	engine::Task request = NMMServerRequestDispatcher::SendRegisterServerRequest(
	    engine::Ref<engine::Component>(this), NMMServerSettings::TitleId, NMMServerSettings::HostIPv4,
	    NMMServerSettings::HostIPv6, NMMServerSettings::HostPort, NMMServerSettings::Region, {}, result);
	co_await std::move(request);
	m_IsOpen = result->m_Completed && !result->m_Failed;
}

engine::Task LobbyRegistration::SendHeartbeats()
{
	while (!m_IsClosed)
	{
		co_await engine::RealSeconds(HEARTBEAT_INTERVAL);
		if (m_IsClosed)
		{
			break;
		}
		const auto result = std::make_shared<NMMResultHolder>();
		co_await NMMServerRequestDispatcher::SendGetLobbyRequest(
		    engine::Ref<engine::Component>(this), NMMServerSettings::TitleId, NMMServerSettings::LobbyId, result);
		if (result->m_Status == REFUSED && ClientManager::ClientsCount() == 0)
		{
			Log::Error("Matchmaking refuses the key or title of this server, which exits");
			engine::Application::Quit(1);
		}
		if (result->m_Status != UNKNOWN_LOBBY)
		{
			continue;
		}
		if (ClientManager::ClientsCount() == 0)
		{
			Log::Warning("Lobby {} is unknown to matchmaking, registering again", NMMServerSettings::LobbyId);
			NMMServerSettings::LobbyId.clear();
			m_IsOpen = false;
			co_return;
		}
		// The players here have joined with tickets of the old lobby, and their match is reported for that one.
		m_IsClosed = true;
	}
}

void LobbyRegistration::Close()
{
	if (!s_Instance || s_Instance->m_IsClosed)
	{
		return;
	}
	s_Instance->m_IsClosed = true;
	if (s_Instance->m_IsOpen)
	{
		s_Instance->m_IsOpen = false;
		s_Instance->m_Closing = s_Instance->StartTask(NMMServerRequestDispatcher::SendCloseLobbyRequest(
		    engine::Ref<engine::Component>(s_Instance), NMMServerSettings::TitleId, NMMServerSettings::LobbyId,
		    std::make_shared<NMMResultHolder>()));
	}
}

engine::Task LobbyRegistration::UnregisterLobby()
{
	// Unregistering ends the match only if the lobby is already closed.
	const engine::TaskHandle closing = m_Closing;
	co_await closing;
	co_await NMMServerRequestDispatcher::SendUnregisterServerRequest(
	    engine::Ref<engine::Component>(this), NMMServerSettings::TitleId, NMMServerSettings::LobbyId,
	    std::make_shared<NMMResultHolder>());
	--m_PendingUnregisters;
}

void LobbyRegistration::Leave()
{
	Close();
	if (s_Instance && !NMMServerSettings::LobbyId.empty())
	{
		++s_Instance->m_PendingUnregisters;
		s_Instance->StartTask(s_Instance->UnregisterLobby());
	}
}

void LobbyRegistration::CloseAtEnd()
{
	Leave();
	const double end = engine::Time::Real() + UNREGISTER_TIMEOUT;
	while (s_Instance && s_Instance->m_PendingUnregisters > 0 && engine::Time::Real() < end)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		std::this_thread::sleep_for(std::chrono::milliseconds(5));
	}
}
