#include "apps/scripted/ScriptedClient.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "tests/game/match/Tally.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <array>
#include <span>
#include <string>
#include <utility>

using engine::KeyCode;
using PlacedMatch::ALLEY;
using PlacedMatch::FindBody;

// An action of a player happens exactly once on every peer: on their own client, the server and the other clients.
namespace
{

struct PlayerAction
{
	const char* Name;
	KeyCode Hand;       // selects the weapon
	KeyCode Key;        // triggers the action
	double Held;        // seconds
	int Rounds;         // in the magazine before each press
	double Cut = 0.0;   // seconds until her connection stalls; 0: never
	double Again = 0.0; // seconds until a second, futile press; 0: never
};
constexpr PlayerAction ACTIONS[] = {
    {"jumps", KeyCode::Digit1, KeyCode::Space, 0.1, 9},
    {"jumps with a press in the air", KeyCode::Digit1, KeyCode::Space, 0.05, 9, 0.0, 0.25},
    {"shots of a rifle", KeyCode::Digit1, KeyCode::MouseLeft, 0.06, 9},
    {"last rounds of a rifle", KeyCode::Digit1, KeyCode::MouseLeft, 0.06, 1},
    {"shots of a pistol", KeyCode::Digit2, KeyCode::MouseLeft, 0.06, 9},
    {"last rounds of a pistol", KeyCode::Digit2, KeyCode::MouseLeft, 0.3, 1}};
constexpr PlayerAction ACTIONS_BEFORE_A_STALL[] = {
    {"jumps", KeyCode::Digit1, KeyCode::Space, 0.1, 9, 0.1},
    {"shots of a pistol", KeyCode::Digit2, KeyCode::MouseLeft, 0.06, 9, 0.1}};
constexpr int TIMES_EACH = 3;
constexpr double STALL_SECONDS = 1.5;

// Returns nullptr while her hands are empty, and where her body has no WeaponSelector.
WeaponItem* WeaponOfAnna()
{
	const auto* selector = FindBody("Anna")->GetComponentInChildren<WeaponSelector>();
	const WeaponController* weapon = selector != nullptr ? selector->GetCurrentWeaponController() : nullptr;
	return weapon != nullptr ? weapon->WeaponItem().get() : nullptr;
}

void CountActsOnServer(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2);
	outBoard.Write("placed", "");
	Tally tally(outBoard, "server");
	const auto count = [&] {
		tally.LookAfterFrame();
		WeaponItem* weapon = FindBody("Anna") != nullptr ? WeaponOfAnna() : nullptr;
		if (weapon != nullptr && !outBoard.Read("rounds").empty())
		{
			weapon->SetAmmoCount(static_cast<int>(outBoard.ReadNumber("rounds")));
			outBoard.Write("rounds", "");
		}
		return outBoard.Has("done");
	};
	EXPECT_TRUE(RunFramesUntil(count, 200.0));
}

void Play(Board& outBoard, std::span<const PlayerAction> inActions, const std::string& inPortKey = "port")
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", inPortKey);
	const auto isArmed = [&] {
		return outBoard.Has("placed") && client.Body() != nullptr && WeaponOfAnna() != nullptr;
	};
	ASSERT_TRUE(RunFramesUntil(isArmed, 60.0));
	RunFrames(3.0);
	Tally tally(outBoard, "Anna");
	tally.Listen();
	const PlayerGameData& data = *client.Body()->GetComponent<PlayerGameData>();
	const auto press = [&](KeyCode inKey, double inSeconds, double inPause, double inCut = 0.0, double inAgain = 0.0) {
		const double start = engine::Time::Now();
		const double end = inSeconds + inPause + (inCut > 0.0 ? STALL_SECONDS : 0.0);
		bool isCut = false;
		client.Hold(inKey);
		const auto isOver = [&] {
			const double passed = engine::Time::Now() - start;
			tally.LookAfterFrame();
			client.Set(inKey, passed < inSeconds || (passed > inAgain && passed < inAgain + inSeconds));
			const bool wasCut = std::exchange(isCut, inCut > 0.0 && passed > inCut && passed < inCut + STALL_SECONDS);
			if (isCut != wasCut)
			{
				outBoard.Write("cut", isCut);
			}
			return passed > end && !data.IsReloading();
		};
		EXPECT_TRUE(RunFramesUntil(isOver, 10.0));
	};
	constexpr std::array PEERS{"Anna", "server", "Boris"};
	for (const PlayerAction& action : inActions)
	{
		const auto countFor = [&](const char* inPeer) {
			return outBoard.ReadNumber(std::string(inPeer) + (action.Key == KeyCode::Space ? " jumps" : " shots"));
		};
		press(action.Hand, 0.1, 1.2);
		std::array<double, PEERS.size()> before{};
		for (std::size_t i = 0; i < PEERS.size(); ++i)
		{
			before[i] = countFor(PEERS[i]);
		}
		for (int i = 0; i < TIMES_EACH; ++i)
		{
			WeaponOfAnna()->SetAmmoCount(action.Rounds);
			outBoard.Write("rounds", action.Rounds);
			RunFrames(0.2);
			press(action.Key, action.Held, 0.7, action.Cut, action.Again);
		}
		for (std::size_t i = 0; i < PEERS.size(); ++i)
		{
			EXPECT_EQ(countFor(PEERS[i]) - before[i], TIMES_EACH) << action.Name << " for " << PEERS[i];
		}
	}
	outBoard.Write("done", "");
}

class ActionSyncTest : public testing::TestWithParam<int>
{
};

TEST_P(ActionSyncTest, JumpsAndShotsHappenOnceOnEveryPeer)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountActsOnServer);
	processes.Add("Boris", [](Board& board) { StandBy(board, ALLEY); });
	processes.Add("Anna", [](Board& outBoard) {
		SetFrameRate(GetParam());
		Play(outBoard, ACTIONS);
	});
	processes.Run();
}

// While the server waits for the next command, the last one must not repeat the action.
TEST_P(ActionSyncTest, ActionsHappenOnceIfTheConnectionStallsRightAfterwards)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountActsOnServer);
	processes.AddHelper("relay", [](Board& outBoard) {
		LossyRelay{.IsCut = [&] { return outBoard.ReadNumber("cut") > 0.0; }}.Run(outBoard);
	});
	processes.Add("Boris", [](Board& board) { StandBy(board, ALLEY); });
	processes.Add("Anna", [](Board& outBoard) {
		SetFrameRate(GetParam());
		Play(outBoard, ACTIONS_BEFORE_A_STALL, "relay");
	});
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(FramesPerSecond, ActionSyncTest, testing::Values(30, 60), testing::PrintToStringParamName());

} // namespace
