#pragma once

#include "engine/core/Task.h"
#include "game/backend/services/ActionResults.h"

// Client requests for finding a match, and its authentication with the match server.
class PlayFabClientOperations
{
public:
	// Sends the match server the proof of the player's ticket. Does not wait for a response.
	static engine::Task Authenticate(std::string inMatchTicket, std::string inPlayFabId);

	// Lists the running games. The result is also unsuccessful if there are none.
	static engine::Task GetCurrentGames(std::shared_ptr<PlayFabGetGamesResult> outResult, std::string inRegion,
	                                    std::string inBuildVersion, std::string inGameMode);
	// Ignores the map.
	static engine::Task GetCurrentGames(std::shared_ptr<PlayFabGetGamesResult> outResult, std::string inRegion,
	                                    std::string inBuildVersion, std::string inGameMode, std::string inMapName);
	// Returns a filter for games that are tagged as visible.
	static TagFilter GenerateFilter();

	// --- Not called yet ---
	// Finds the lobby with that ID, if it can still be joined.
	static engine::Task FindServer(std::shared_ptr<PlayFabMatchMakeResult> outResult, GameInfo inGame);
};
