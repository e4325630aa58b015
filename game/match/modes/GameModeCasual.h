#pragma once

#include "game/match/modes/GameModeBase.h"

// Casual mode: one round, and then a rematch of the same players on a fresh server, with swapped sides.
class GameModeCasual final : public GameModeBase
{
protected:
	engine::Task RunMatch() override;
	void DoNonAuthorityMusicStuff(GameModeState inState) override;

private:
	engine::Task StopMusicLater();
};

// Rematch: asks the matchmaking service to keep a match's players together.
struct NMMRematch
{
	// In the order of the roster.
	static std::vector<std::string> NMMGetPlayerIds();
	// "a" for heisters, "b" for police, empty for others.
	static std::vector<std::string> NMMGetPlayerSides();
	// Ends when the service has accepted the request, or after a timeout, so that the players don't wait in the
	// finished match. In that case the request is repeated while they wait in the lobby.
	static engine::Task NMMCallPutRematchRequest(std::string inMap, int inMapRepeatIndex);
};
