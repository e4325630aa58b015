#include "engine/core/Scene.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SafesPolicy.h"

#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using DrillState = Drill::DrillState;

TEST(ObjectiveMessages, ShowAHeisterTheCurrentObjective)
{
	engine::Scenes::Load("HarborBank");
	RunSeconds(0.1);
	GameManager& manager = *GameManager::Instance();
	manager.GameMode()->Holder().SetActive(false);
	auto& player = engine::SceneObject::Create("Player").AddComponent<PlayerGameData>();
	player.SetMultiplayerSide(MultiplayerDefs::Side::SideRed);
	ASSERT_EQ(PlayerGameData::CurrentClient(), &player);

	SafesPolicy policy(manager);
	const SafesPolicy::Drills drills = policy.AllDrills();
	const auto setAll = [&](DrillState inState) {
		for (const engine::Ref<Drill>& drill : drills)
		{
			drill->SetState(inState);
		}
	};
	setAll(DrillState::Initialize);
	policy.PrepareChosenDrillsClient();
	const std::string atFirst = "Go place the drill at the safes!";
	setAll(DrillState::Waiting);
	EXPECT_EQ(manager.GameMessage(), atFirst);
	drills[0]->SetState(DrillState::Jammed);
	EXPECT_TRUE(manager.GameMessage().starts_with("The drill has been jammed at ")) << manager.GameMessage();
	RunSeconds(7.5);
	EXPECT_NE(manager.GameMessage(), atFirst);
	RunSeconds(1.0);
	EXPECT_EQ(manager.GameMessage(), atFirst);
	setAll(DrillState::Finished);
	EXPECT_EQ(manager.GameMessage(), "All safes are now open!");

	// Clients may learn of the next round before its safes have been reset.
	policy.PrepareChosenDrillsClient();
	setAll(DrillState::Initialize);
	EXPECT_EQ(manager.GameMessage(), "");
	int messages = 0;
	manager.OnGameMessageChanged.Add([&](const std::string&) { ++messages; });
	drills[0]->SetState(DrillState::Jammed);
	EXPECT_EQ(messages, 1) << "each change counts once, as in the first round";
	policy.Release();
}
