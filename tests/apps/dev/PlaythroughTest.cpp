#include "tests/support/ProgramLog.h"

#include "engine/core/Storage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::Not;
using testing::SizeIs;

// End-to-end test: the scripted player plays a new player's first hour with a backend, servers and the real screens,
// including a restart of the game. It checks what it sees and fails on timeouts. Takes a minute, so it runs only if
// ./test asks for it.
TEST(PlaythroughTest, ScriptedNewPlayerCompletesTheFirstHour)
{
	if (std::getenv("HEIST_WHOLE_MATCH") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_WHOLE_MATCH";
	}
	const std::string folder = std::filesystem::absolute(engine::Storage::Folder());
	int status = -1;
	const ProgramLog log = ProgramLog::Run("--headless --speed 20 --player " + folder, status);
	EXPECT_EQ(status, 0);
	EXPECT_THAT(log.Errors, IsEmpty());
	EXPECT_THAT(log.Nameless, IsEmpty());
	// The tutorial is played once, on both sides.
	EXPECT_THAT(log.Of("Anna", "The tutorial is over"), SizeIs(1));
	EXPECT_THAT(log.Of("Anna", "Kill: Anna (Heister) > Bot 1"), Not(IsEmpty()));
	EXPECT_THAT(log.Of("Anna", "Kill: Anna (Cop) > Bot 2"), Not(IsEmpty()));
	EXPECT_THAT(log.Of("Anna", "In the menu as Anna with 0 victories, 100 gold, 160 cash"), Not(IsEmpty()));
	EXPECT_THAT(log.Of("game", "Played:"), ElementsAre(MatchesRegex("Played: the tutorial, Harbor Bank .*, .+ .*")));
	EXPECT_THAT(log.Of("game", "Upgraded:"), ElementsAre(MatchesRegex("Upgraded: .* to level 2")));
}
