#pragma once

#include "game/match/modes/GameModeBase.h"

// One round, and then the same players again on a fresh server, with their sides swapped.
class GameModeCasual final : public GameModeBase
{
protected:
	engine::Task RunMatch() override;
	void DoNonAuthorityMusicStuff(GameModeState inState) override;

private:
	engine::Task StopMusicLater();
};

// Asks the matchmaking service to keep a match's players together.
struct NMMRematch
{
	// In the order of the roster.
	static std::vector<std::string> NMMGetPlayerIds();
	// "a" for heisters, "b" for police, nothing for others.
	static std::vector<std::string> NMMGetPlayerSides();
	// Ends when the service has taken the request, or when the players have waited long enough in the match that is
	// over. Then it is repeated while they wait in the lobby.
	static engine::Task NMMCallPutRematchRequest(std::string inMap, int inMapRepeatIndex);
};
