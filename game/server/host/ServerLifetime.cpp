#include "game/server/host/ServerLifetime.h"

#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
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
// For players who were sent here just before the lobby was closed.
constexpr double ARRIVAL_TIMEOUT = 15.0;

constexpr const char* CLOSED = "The file of --closed exists, the server exits";

// The file is missing or can't be read.
constexpr std::filesystem::file_time_type NO_TIME = std::filesystem::file_time_type::min();

std::filesystem::file_time_type TimeOf(const std::filesystem::path& inFile)
{
	std::error_code problem;
	return std::filesystem::last_write_time(inFile, problem);
}

} // namespace

void ServerLifetime::SetProgram(const std::filesystem::path& inFile)
{
	s_Program = inFile;
	s_ProgramTime = TimeOf(inFile);
}

void ServerLifetime::SceneLoadLocalDone(const std::string& inScene)
{
	m_HasMatchBegun = inScene != NetScenes::Lobby3;
	m_LastSeen = engine::Time::Now();
	if (m_HasMatchBegun && GameManager::CurrentGameMode() == nullptr)
	{
		// Otherwise all players would be stuck in it.
		engine::Log::Error("The scene " + inScene + " does not support this game mode, the server exits");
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
		return; // without them the match's result is lost
	}
	if (!m_HasMatchBegun)
	{
		ExitIfDrained();
	}
	if (m_HasMatchBegun && now - m_LastSeen > TIME_TO_COME_BACK)
	{
		EndBecause("All players have left the match, the server exits");
	}
	else if (m_MatchEnd && now - *m_MatchEnd > TIME_TO_LEAVE)
	{
		EndBecause("The match is long over, the server exits");
	}
}

bool ServerLifetime::IsClosed()
{
	std::error_code problem;
	return std::filesystem::exists(s_ClosedFile, problem);
}

void ServerLifetime::QuitIfClosed()
{
	if (IsClosed())
	{
		EndBecause(CLOSED);
	}
}

void ServerLifetime::ExitIfDrained()
{
	const double now = engine::Time::Now();
	if (!m_Closed && ClientManager::ClientsCount() == 0)
	{
		m_EndReason = ReasonToEnd();
		if (m_EndReason != nullptr)
		{
			LobbyRegistration::Close();
			m_Closed = now;
		}
	}
	if (m_Closed && now - std::max(*m_Closed, m_LastSeen) > ARRIVAL_TIMEOUT)
	{
		EndBecause(m_EndReason);
	}
}

const char* ServerLifetime::ReasonToEnd()
{
	if (ClientManager::HasLostPlayer())
	{
		// Matchmaking would keep the lobby for that player's game mode, and a tutorial has only one slot.
		return "A player has left while joining, the empty server exits";
	}
	if (s_ClosedFile.empty())
	{
		return nullptr;
	}
	if (IsClosed())
	{
		return CLOSED;
	}
	const std::filesystem::file_time_type time = TimeOf(s_Program);
	return time != s_ProgramTime && time != NO_TIME && s_ProgramTime != NO_TIME
	           ? "Another version of the program has been installed, the server exits"
	           : nullptr;
}

void ServerLifetime::EndBecause(const char* inReason)
{
	if (!engine::Application::IsQuitting())
	{
		engine::Log::Information(inReason);
		engine::Application::Quit();
	}
}
