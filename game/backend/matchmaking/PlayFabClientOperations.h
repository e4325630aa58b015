#pragma once

#include "engine/core/Task.h"
#include "game/backend/services/ActionResults.h"

// What a client does at the backend, and shows the match server, on the way into a match.
class PlayFabClientOperations
{
public:
	// Shows the server that the ticket is this player's. No answer is awaited.
	static engine::Task Authenticate(std::string inMatchTicket, std::string inPlayFabId);

	// The lobby of that id, if it can still be joined.
	static engine::Task FindServer(std::shared_ptr<PlayFabMatchMakeResult> outResult, GameInfo inGame);
	// Unsuccessful also when there is none.
	static engine::Task GetCurrentGames(std::shared_ptr<PlayFabGetGamesResult> outResult, std::string inRegion,
	                                    std::string inBuildVersion, std::string inGameMode);
	// On whatever map.
	static engine::Task GetCurrentGames(std::shared_ptr<PlayFabGetGamesResult> outResult, std::string inRegion,
	                                    std::string inBuildVersion, std::string inGameMode, std::string inMapName);
	// Games that want to be seen.
	static TagFilter GenerateFilter();
};
