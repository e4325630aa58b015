#include "game/server/roster/InactivityManager.h"
#include "game/net/schema/MoveCommand.h"

#include "tests/game/match/ServerMatch.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>

namespace
{

constexpr const char* SENT_AWAY = "Disconnecting player due to inactivity, PlayFabID ==  Robin";

struct Habit
{
	const char* Name;
	// Changes the player's input in a second of the round.
	std::function<void(IB_PlayerMoveCommandInput&, int)> Do;
	bool IsSentAway;
	int SecondsDead = 0;

	friend void PrintTo(const Habit& inCase, std::ostream* outText) { *outText << inCase.Name; }
};

class InactivityTest : public ServerMatch, public testing::WithParamInterface<Habit>
{
};

} // namespace

TEST_P(InactivityTest, OnlyInactivePlayersAreDisconnected)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	InactivityManager manager(Client("Robin").m_Player.Get());
	const LogLines log;
	const auto input = B_PlayerMoveCommand::Create();
	for (int second = 0; second < 35; ++second)
	{
		GetParam().Do(*input, second);
		if (second < 5 || second >= 5 + GetParam().SecondsDead)
		{
			manager.InactivityCheck(*input);
		}
		// The limit is 30 seconds.
		EXPECT_TRUE(second >= 30 || !log.Has(SENT_AWAY)) << second;
		Run(1.0);
	}
	const std::vector<std::string>& lines = log.All();
	EXPECT_EQ(std::count(lines.begin(), lines.end(), SENT_AWAY), GetParam().IsSentAway ? 1 : 0);
}

INSTANTIATE_TEST_SUITE_P(
    Habits, InactivityTest,
    testing::Values(
        Habit{"Nothing", [](auto&, int) {}, true},
        Habit{"WalksAndTurnsAtOnce",
              [](auto& outInput, int inSecond) {
	              outInput.SetYaw(static_cast<float>(inSecond));
	              outInput.SetControllerPosition({static_cast<float>(inSecond), 0.0f, 0.0f});
              },
              false},
        Habit{"ShootsAfterTheWarning", [](auto& outInput, int inSecond) { outInput.SetShoot(inSecond == 25); }, false},
        Habit{"LiesDead", [](auto&, int) {}, false, 20},
        Habit{"UsesSomething", [](auto& outInput, int inSecond) { outInput.SetUsing(inSecond % 10 == 0); }, false}),
    [](const auto& inInfo) { return inInfo.param.Name; });

TEST(InactivityManagerTest, InvalidLimitsAreRefused)
{
	for (const auto& [tolerance, warning] : {std::pair(30, 30), std::pair(3, 2), std::pair(10, 3)})
	{
		EXPECT_ANY_THROW(InactivityManager::SetInactivityValues(tolerance, warning)) << tolerance << " " << warning;
	}
	EXPECT_EQ(InactivityManager::InactivityTolerance(), 30);
	InactivityManager::SetInactivityValues(60, 40);
	EXPECT_EQ(InactivityManager::InactivityWarningTolerance(), 40);
	EXPECT_ANY_THROW(InactivityManager(nullptr));
}
