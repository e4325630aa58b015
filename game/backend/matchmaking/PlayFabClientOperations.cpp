#include "game/backend/matchmaking/PlayFabClientOperations.h"

#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/services/BackendService.h"
#include "game/net/schema/BackendEvents.h"
#include "game/net/schema/tokens/NetConnectToken.h"

using engine::Log;

engine::Task PlayFabClientOperations::Authenticate(std::string inMatchTicket, std::string inPlayFabId)
{
	if (inMatchTicket.empty())
	{
		Log::Error("Invalid MatchMake Ticket!");
		co_return;
	}
	const engine::Connection* server = engine::Network::Server();
	const auto* shown =
	    server != nullptr ? dynamic_cast<const NetConnectToken*>(server->ConnectToken().get()) : nullptr;
	if (shown == nullptr)
	{
		co_return; // the player has left the lobby meanwhile
	}
	const auto request = PF_RequestAuthorizationEvent::Create(engine::EventTargets::OnlyServer);
	// Can be intercepted, so send only the proof that the server already has.
	request->SetAuthTicket(shown->MatchmakingTicket);
	request->SetPlayFabId(inPlayFabId);
	engine::Network::Send(request);
	co_await engine::NextFrame();
}

engine::Task PlayFabClientOperations::FindServer(std::shared_ptr<PlayFabMatchMakeResult> outResult, GameInfo inGame)
{
	PlayFabLobby::m_LastSetLobbyId.clear();
	Log::Information("Setting m_LastSetLobbyId to empty.");
	const PendingAction<MatchmakeResult> action(outResult);
	BackendService::Current().Matchmake({inGame.LobbyID, GenerateFilter()}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	if (!outResult->m_IsSuccessful)
	{
		Log::Warning("Error finding server: " + outResult->m_Error->Message);
		co_return;
	}
	const MatchmakeResult& found = *outResult->m_ActionResult;
	Log::Information("Got Server: " + found.ServerIPV4Address + "|" + found.ServerIPV6Address);
	PlayFabLobby::m_LastSetLobbyId = inGame.LobbyID;
	Log::Information("Setting m_LastSetLobbyId to: " + inGame.LobbyID);
}

engine::Task PlayFabClientOperations::GetCurrentGames(std::shared_ptr<PlayFabGetGamesResult> outResult,
                                                      std::string inRegion, std::string inBuildVersion,
                                                      std::string inGameMode)
{
	const PendingAction<CurrentGamesResult> action(outResult);
	BackendService::Current().GetCurrentGames({.BuildVersion = inBuildVersion,
	                                           .GameMode = inGameMode,
	                                           .Region = inRegion,
	                                           .StatisticName = {},
	                                           .TagFilter = GenerateFilter()},
	                                          action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	if (!outResult->m_IsSuccessful)
	{
		Log::Warning("Error GetCurrentGames: " + outResult->m_Error->Message);
		co_return;
	}
	const CurrentGamesResult& games = *outResult->m_ActionResult;
	outResult->m_IsSuccessful = games.GameCount > 0;
	Log::Information("GameCount: " + std::to_string(games.GameCount));
	for (const GameInfo& game : games.Games)
	{
		Log::Information("item.ServerHostnamee: " + game.ServerIPV4Address);
		Log::Information("item.LobbyID: " + game.LobbyID);
		Log::Information("Visible: " + std::to_string(game.Tags.Size()));
	}
}

engine::Task PlayFabClientOperations::GetCurrentGames(std::shared_ptr<PlayFabGetGamesResult> outResult,
                                                      std::string inRegion, std::string inBuildVersion,
                                                      std::string inGameMode, std::string)
{
	return GetCurrentGames(std::move(outResult), std::move(inRegion), std::move(inBuildVersion), std::move(inGameMode));
}

TagFilter PlayFabClientOperations::GenerateFilter()
{
	return {.Includes = {OrderedMap<std::string>{{"Visible", "Yes"}}}, .Excludes = {}};
}
