#include "tests/apps/heist/RunHeist.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::HasSubstr;
using testing::Not;

// Eight bots on a map of the game, run as for balancing them. The test doesn't judge how well they play.
TEST(BotMatchTest, BotsPlayAMatchToItsEnd)
{
	const Outcome match = RunHeistDev("--bot-matches --map StripMall --matches 1 --seed 5", 1400);
	EXPECT_EQ(match.Status, 0) << match.Output;
	EXPECT_THAT(match.Output, HasSubstr("{\"rounds\": 2, "));
	EXPECT_THAT(match.Output, Not(HasSubstr("error: ")));
}

// Cancelling a long series still prints the statistics so far.
TEST(BotMatchTest, TerminationPrintsTheStatisticsSoFar)
{
	constexpr int ASKED_TO_END = 124; // exit status of the shell's timeout
	const Outcome matches = RunHeistDev("--bot-matches --matches 100000", 5);
	EXPECT_EQ(matches.Status, ASKED_TO_END);
	EXPECT_THAT(matches.Output, HasSubstr("{\"rounds\": "));
}
