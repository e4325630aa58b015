/*
 * Checks how long masks wait in each state of a match: the mode's own start time in Init, the
 * seconds left while waiting for a round, and 2 during a round or without a match.
 */
#include "game/match/bots/BotHolder.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/server/host/NetGameStateEventListener.h"
#include "unused/match/modes/GameModeMaskUtils.h"

#include "tests/game/match/GameModeTest.h"
#include "tests/game/match/ServerMatch.h"

TEST_F(GameModeTest, MasksArePutOnWhenTheRoundBegins)
{
	EXPECT_EQ(GameModeMaskUtils::MaskWaitingTime(), 2) << "there is no match yet";
	LoadBank();
	const std::pair<State, int> cases[] = {{State::Init, Mode().SecondsAtStartRoundOne()},
	                                       {State::WaitingForRound, 7},
	                                       {State::RoundOne, 2},
	                                       {State::WaitingForRoundTwo, 7},
	                                       {State::RoundTwo, 2}};
	for (const auto& [state, seconds] : cases)
	{
		Mode().SetGameState(state);
		// Set after the state, so a timer changed by the state cannot replace it. As 7 differs
		// from 2, the result tells which source was used.
		Mode().SetSecondsLeft(7);
		EXPECT_EQ(GameModeMaskUtils::MaskWaitingTime(), seconds) << static_cast<int>(state);
	}
}
