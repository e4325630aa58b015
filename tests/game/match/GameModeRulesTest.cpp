#include "game/match/modes/GameModeRules.h"

#include "game/defs/match/MultiplayerDefs.h"
#include "game/server/roster/ClientHolder.h"

#include <gtest/gtest.h>

TEST(GameModeRulesTest, TicketDecidesTheSideUnlessItIsFull)
{
	const struct
	{
		MatchmakingSide Claims[8];
		const char* Sides;
	} cases[] = {
	    {{MatchmakingSide::SideB, MatchmakingSide::SideB, MatchmakingSide::SideA, MatchmakingSide::SideUnknown,
	      MatchmakingSide::SideB, MatchmakingSide::SideA, MatchmakingSide::SideA, MatchmakingSide::SideB},
	     "BBRRBRRB"},
	    {{MatchmakingSide::SideA, MatchmakingSide::SideA, MatchmakingSide::SideA, MatchmakingSide::SideA,
	      MatchmakingSide::SideA, MatchmakingSide::SideA, MatchmakingSide::SideA, MatchmakingSide::SideA},
	     "RRRRBBBB"},
	    {{MatchmakingSide::SideB, MatchmakingSide::SideB, MatchmakingSide::SideB, MatchmakingSide::SideB,
	      MatchmakingSide::SideB, MatchmakingSide::SideB, MatchmakingSide::SideB, MatchmakingSide::SideB},
	     "BBBBRRRR"},
	};
	for (const auto& [claims, expected] : cases)
	{
		int blue = 0;
		int red = 0;
		std::string sides;
		for (const MatchmakingSide claim : claims)
		{
			const bool isBlue = GameModeRules::GetSideForNewPlayer(blue, red, claim) == MultiplayerDefs::Side::SideBlue;
			sides += isBlue ? 'B' : 'R';
		}
		EXPECT_EQ(sides, expected);
	}
}
