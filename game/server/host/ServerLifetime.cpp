#include "game/server/host/ServerLifetime.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/lobby/LobbyRegistration.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>
#include <filesystem>

namespace
{

const engine::Registration<ServerLifetime> SERVER_LIFETIME_REGISTRATION("ServerLifetime");

// Seconds.
constexpr double TIME_TO_COME_BACK = 10.0;
constexpr double TIME_TO_LEAVE = 60.0;
// For whoever was sent here just before the lobby was closed.
constexpr double TIME_TO_ARRIVE = 15.0;

} // namespace

void ServerLifetime::SceneLoadLocalDone(const std::string& inScene)
{
	m_HasMatchBegun = inScene != NetScenes::Lobby3;
	m_LastSeen = engine::Time::Now();
	if (m_HasMatchBegun && GameManager::CurrentGameMode() == nullptr)
	{
		// Or everybody would stand about in it for ever.
		engine::Log::Error("Nobody can play this kind of match in " + inScene + ", the server ends");
		engine::Application::Quit(1);
	}
}

void ServerLifetime::HandleUpdate()
{
	const double now = engine::Time::Now();
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (!m_MatchEnd && mode != nullptr && mode->GameState() == GameModeBase::GameModeState::Quit)
	{
		m_MatchEnd = now;
	}
	if (ClientManager::ClientsCount() > 0)
	{
		m_LastSeen = now;
	}
	if (PlayFabServerPlayerData::HasPendingReports())
	{
		return; // nobody else knows who has won
	}
	if (!m_HasMatchBegun && !s_ClosedFile.empty())
	{
		EndWhenClosed();
	}
	if (m_HasMatchBegun && now - m_LastSeen > TIME_TO_COME_BACK)
	{
		EndBecause("Everybody has left the match, the server ends");
	}
	else if (m_MatchEnd && now - *m_MatchEnd > TIME_TO_LEAVE)
	{
		EndBecause("The match is long over, the server ends");
	}
}

void ServerLifetime::EndWhenClosed()
{
	const double now = engine::Time::Now();
	std::error_code problem;
	if (!m_Closed && ClientManager::ClientsCount() == 0 && std::filesystem::exists(s_ClosedFile, problem))
	{
		LobbyRegistration::Close();
		m_Closed = now;
	}
	if (m_Closed && now - std::max(*m_Closed, m_LastSeen) > TIME_TO_ARRIVE)
	{
		EndBecause("The host has closed this machine, the server ends");
	}
}

void ServerLifetime::EndBecause(const char* inReason)
{
	if (!engine::Application::IsQuitting())
	{
		engine::Log::Information(inReason);
		engine::Application::Quit();
	}
}
