#include "apps/scripted/ScriptedClient.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/maths/Scalar.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <map>

namespace
{

// Describes all drills and safes of the map, and how far each door has moved.
std::string DescribeSafes()
{
	std::map<int, std::string> safes;
	for (const Drill* drill : engine::FindComponents<Drill>(true))
	{
		std::string& text = safes[drill->Index()];
		text = std::string(engine::EnumName(drill->State())) + (drill->Holder().IsActive() ? " drill" : "");
		if (const VaultDoor* vault = drill->Vault())
		{
			const engine::SceneObject* hinge = vault->Holder().Find("Hinge");
			text += ", " + std::string(engine::EnumName(vault->State())) + " with " +
			        std::to_string(vault->ContentCount()) + " at " +
			        std::to_string(engine::RoundToInt(hinge->LocalPosition().Y * 10.0f)) + " " +
			        std::to_string(engine::RoundToInt(hinge->LocalRotation().Y * 10.0f));
		}
	}
	std::string all;
	for (const auto& [index, text] : safes)
	{
		all += std::to_string(index) + ": " + text + "\n";
	}
	return all;
}

void WatchSafes(Board& outBoard, const std::string& inName, const std::string& inPortKey, double inPictures)
{
	PlacedMatch::Join(outBoard, inName, inPortKey);
	if (inPictures > 0.0)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed"); }, 60.0));
		SetFrameRate(inPictures);
	}
	RunFramesUntil([&] { return outBoard.Has("safes") && DescribeSafes() == outBoard.Read("safes"); }, 60.0);
	EXPECT_EQ(DescribeSafes(), outBoard.Read("safes"));
	outBoard.Write(inName + " has seen it", "");
	// The match would end if all players left.
	RunFramesUntilWritten(outBoard, "Carla has seen it", 90.0);
}

} // namespace

TEST(SafesOnTheLineTest, SafesMatchTheServerDespitePacketLossAndLowFrameRate)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2);
		outBoard.Write("placed", "");
		RunFrames(1.0);
		using State = Drill::DrillState;
		const auto& drills = GameManager::Instance()->GameMode()->ChosenDrills();
		for (const State state : {State::Drilling, State::Jammed, State::Drilling, State::Finished})
		{
			for (std::size_t i = 0; i < drills.size(); ++i)
			{
				// The last one stays jammed.
				if (i + 1 < drills.size() || drills[i]->State() != State::Jammed)
				{
					drills[i]->SetState(state);
				}
			}
			RunFrames(0.2);
		}
		drills[0]->Vault()->RemoveOneContent();
		RunFrames(5.0);
		ClientManager::SetIsMatchLocked(false); // so that Carla can join late
		outBoard.Write("safes", DescribeSafes());
		RunFramesUntilWritten(outBoard, "Carla has seen it", 90.0);
	});
	processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.15, .Loss = 0.2}.Run(outBoard); });
	processes.Add("Anna", [](Board& outBoard) { WatchSafes(outBoard, "Anna", "relay", 0.0); });
	processes.Add("Boris", [](Board& outBoard) { WatchSafes(outBoard, "Boris", "port", 2.0); });
	processes.Add("Carla", [](Board& outBoard) {
		outBoard.WaitFor("safes", 200.0);
		WatchSafes(outBoard, "Carla", "port", 0.0);
	});
	processes.Run();
}

// A modified server could send any number.
TEST(SafesOnTheLineTest, ClientsIgnoreInvalidDrillStates)
{
	using State = Drill::DrillState;
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		Drill& drill = *engine::FindComponent<Drill>(true);
		drill.SetState(State::Drilling);
		RunFramesUntilWritten(outBoard, "Anna sees it", 60.0);
		drill.SetState(static_cast<State>(8));
		RunFramesUntilWritten(outBoard, "done", 60.0);
	});
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		const auto isDrilling = [] {
			const Drill* drill = engine::FindComponent<Drill>(true);
			return drill != nullptr && drill->State() == State::Drilling;
		};
		EXPECT_TRUE(RunFramesUntil(isDrilling, 60.0));
		outBoard.Write("Anna sees it", "");
		RunFrames(1.0);
		EXPECT_TRUE(isDrilling());
		outBoard.Write("done", "");
	});
	processes.Run();
}
