#include "game/match/modes/GameModeCasual.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/GameModeRules.h"
#include "game/match/policies/MusicPolicy.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

using engine::Log;
using GameDefs::GameMode;

namespace
{

const engine::Registration<GameModeCasual> GAME_MODE_CASUAL_REGISTRATION("GameModeCasual");

constexpr int SECONDS_OF_END = 15;
constexpr double SECONDS_UNTIL_MUSIC_STOPS = 12.0;
// Seconds. Players must not wait in a finished match for a service that doesn't respond.
constexpr double MAX_WAIT_FOR_SERVICE = 20.0;
// Seconds. No player waits longer in the lobby.
constexpr double MAX_WAIT_FOR_REMATCH = 150.0;
constexpr double SECONDS_BETWEEN_REQUESTS = 1.0;

} // namespace

engine::Task GameModeCasual::RunMatch()
{
	co_await BeginMatch();
	if (!NetworkingUtilities::IsServer())
	{
		co_return;
	}
	co_await StartWaitingForRound(GameModeState::WaitingForRound, SecondsAtStartRoundOne());
	StartNewRound();
	co_await StartPlayingRound(GameModeState::RoundOne);
	co_await EndRound();

	SendRewardsAndStats();
	SetGameState(GameModeState::Stats);
	co_await StartPause(SecondsOfPause());
	SwitchClients();
	GameMode::SetRoundCounter(GameMode::RoundCounter() + 1);
	SetGameState(GameModeState::End);
	co_await StartPause(SECONDS_OF_END);
	co_await engine::Seconds(1.0);
	if (NMMServerSettings::LobbyId.empty())
	{
		// This server is unknown to matchmaking, which couldn't send its players anywhere.
		SetGameState(GameModeState::Quit);
		co_return;
	}

	Log::Information("NMM: Calling NMMCallPutRematchRequest...");
	engine::Task rematch = NMMRematch::NMMCallPutRematchRequest({}, GameMode::RoundCounter());
	co_await std::move(rematch);
	Log::Warning("GameMode.RoundCounter incremented to: " + std::to_string(GameMode::RoundCounter()));
	engine::Network::LoadScene(NetScenes::Lobby3);
}

void GameModeCasual::DoNonAuthorityMusicStuff(GameModeState inState)
{
	if (inState == GameModeState::End)
	{
		StartTask(StopMusicLater());
	}
	else
	{
		GameModeBase::DoNonAuthorityMusicStuff(inState);
	}
}

engine::Task GameModeCasual::StopMusicLater()
{
	co_await engine::Seconds(SECONDS_UNTIL_MUSIC_STOPS);
	Music().Stop();
}

// --- Rematch ---

namespace
{

engine::Task RequestUntilAccepted(engine::Ref<engine::Component> inRunner, std::string inMap, int inMapRepeatIndex,
                                  std::vector<std::string> inPlayerIds, std::vector<std::string> inPlayerSides)
{
	const double end = engine::Time::Real() + MAX_WAIT_FOR_REMATCH;
	const auto result = std::make_shared<NMMResultHolder>();
	while (true)
	{
		// The service counts each player's easy matches itself.
		co_await NMMServerRequestDispatcher::SendPutRematchRequest(
		    inRunner, NMMServerSettings::TitleId, NMMServerSettings::LobbyId, NMMServerSettings::GameMode, inMap,
		    inMapRepeatIndex, 1, inPlayerIds, inPlayerSides, result, NMMServerSettings::Region,
		    NMMServerSettings::Build);
		Log::Information(std::string("NMM: SendPutRematchRequest ") + (result->m_Failed ? "failed" : "succesfull") +
		                 ".");
		if (!result->m_Failed || result->IsRefused() || engine::Time::Real() > end)
		{
			co_return;
		}
		co_await engine::RealSeconds(SECONDS_BETWEEN_REQUESTS);
	}
}

} // namespace

std::vector<std::string> NMMRematch::NMMGetPlayerIds()
{
	std::vector<std::string> ids;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		ids.push_back(client->m_PlayFabID);
	}
	return ids;
}

std::vector<std::string> NMMRematch::NMMGetPlayerSides()
{
	using MatchmakingSide = ClientManager::MatchmakingSide;
	std::vector<std::string> sides;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const MatchmakingSide side =
		    client->m_PlayerData != nullptr
		        ? GameModeRules::GetMatchmakingSideFromMultiplayerSide(client->m_PlayerData->ActualSide)
		        : MatchmakingSide::SideUnknown;
		sides.emplace_back(side == MatchmakingSide::SideA ? "a" : side == MatchmakingSide::SideB ? "b" : "");
	}
	return sides;
}

engine::Task NMMRematch::NMMCallPutRematchRequest(std::string inMap, int inMapRepeatIndex)
{
	const engine::TaskHandle request = PlayFabServerPlayerData::Tell([&](engine::Component& inRunner) {
		return RequestUntilAccepted(engine::Ref<engine::Component>(&inRunner), inMap, inMapRepeatIndex,
		                            NMMGetPlayerIds(), NMMGetPlayerSides());
	});
	engine::Until isOver([request, deadline = engine::Time::Real() + MAX_WAIT_FOR_SERVICE] {
		return !request.IsRunning() || engine::Time::Real() > deadline;
	});
	co_await isOver;
}
