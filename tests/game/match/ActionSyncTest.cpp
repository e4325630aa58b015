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

// What somebody does once happens once for everybody: on his own screen, on the server, and for whoever stands by.
namespace
{

struct Act
{
	const char* Name;
	KeyCode Hand;       // takes the weapon
	KeyCode Key;        // does it
	double Held;        // seconds
	int Rounds;         // in the magazine each time
	double Cut = 0.0;   // so long after its beginning her line halts for a while; 0: never
	double Again = 0.0; // and then she presses the key once more, in vain
};
constexpr Act ACTS[] = {{"jumps", KeyCode::Digit1, KeyCode::Space, 0.1, 9},
                        {"jumps with a press in the air", KeyCode::Digit1, KeyCode::Space, 0.05, 9, 0.0, 0.25},
                        {"shots of a rifle", KeyCode::Digit1, KeyCode::MouseLeft, 0.06, 9},
                        {"last rounds of a rifle", KeyCode::Digit1, KeyCode::MouseLeft, 0.06, 1},
                        {"shots of a pistol", KeyCode::Digit2, KeyCode::MouseLeft, 0.06, 9},
                        {"last rounds of a pistol", KeyCode::Digit2, KeyCode::MouseLeft, 0.3, 1}};
constexpr Act ACTS_BEFORE_A_HALT[] = {{"jumps", KeyCode::Digit1, KeyCode::Space, 0.1, 9, 0.1},
                                      {"shots of a pistol", KeyCode::Digit2, KeyCode::MouseLeft, 0.06, 9, 0.1}};
constexpr int TIMES_EACH = 3;
constexpr double HALT = 1.5; // seconds

// None where nobody fires it, and while the hands are empty.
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

void Play(Board& outBoard, std::span<const Act> inActs, const std::string& inPortKey = "port")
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
		const double end = inSeconds + inPause + (inCut > 0.0 ? HALT : 0.0);
		bool isCut = false;
		client.Hold(inKey);
		const auto isOver = [&] {
			const double passed = engine::Time::Now() - start;
			tally.LookAfterFrame();
			client.Set(inKey, passed < inSeconds || (passed > inAgain && passed < inAgain + inSeconds));
			const bool wasCut = std::exchange(isCut, inCut > 0.0 && passed > inCut && passed < inCut + HALT);
			if (isCut != wasCut)
			{
				outBoard.Write("cut", isCut);
			}
			return passed > end && !data.IsReloading();
		};
		EXPECT_TRUE(RunFramesUntil(isOver, 10.0));
	};
	constexpr std::array PEERS{"Anna", "server", "Boris"};
	for (const Act& act : inActs)
	{
		const auto countFor = [&](const char* inPeer) {
			return outBoard.ReadNumber(std::string(inPeer) + (act.Key == KeyCode::Space ? " jumps" : " shots"));
		};
		press(act.Hand, 0.1, 1.2);
		std::array<double, PEERS.size()> before{};
		for (std::size_t i = 0; i < PEERS.size(); ++i)
		{
			before[i] = countFor(PEERS[i]);
		}
		for (int i = 0; i < TIMES_EACH; ++i)
		{
			WeaponOfAnna()->SetAmmoCount(act.Rounds);
			outBoard.Write("rounds", act.Rounds);
			RunFrames(0.2);
			press(act.Key, act.Held, 0.7, act.Cut, act.Again);
		}
		for (std::size_t i = 0; i < PEERS.size(); ++i)
		{
			EXPECT_EQ(countFor(PEERS[i]) - before[i], TIMES_EACH) << act.Name << " for " << PEERS[i];
		}
	}
	outBoard.Write("done", "");
}

class ActionSyncTest : public testing::TestWithParam<int>
{
};

TEST_P(ActionSyncTest, OnceIsOnceForEverybody)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountActsOnServer);
	processes.Add("Boris", [](Board& board) { StandBy(board, ALLEY); });
	processes.Add("Anna", [](Board& outBoard) {
		SetFrameRate(GetParam());
		Play(outBoard, ACTS);
	});
	processes.Run();
}

// Until it brings the next command, the last one must not make her act again.
TEST_P(ActionSyncTest, OnceIsOnceWhereALineHaltsRightAfterwards)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", CountActsOnServer);
	processes.AddHelper("relay", [](Board& outBoard) {
		const int port = std::stoi(outBoard.WaitFor("port"));
		LossyRelay{.IsCut = [&] { return outBoard.Has("cut") && outBoard.ReadNumber("cut") > 0.0; }}.Run(
		    static_cast<std::uint16_t>(port), [&](int inPort) { outBoard.Write("relay", inPort); });
	});
	processes.Add("Boris", [](Board& board) { StandBy(board, ALLEY); });
	processes.Add("Anna", [](Board& outBoard) {
		SetFrameRate(GetParam());
		Play(outBoard, ACTS_BEFORE_A_HALT, "relay");
	});
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(PicturesASecond, ActionSyncTest, testing::Values(30, 60), testing::PrintToStringParamName());

} // namespace
