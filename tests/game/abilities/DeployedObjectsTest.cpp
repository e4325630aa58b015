// Deployed objects of abilities are removed at the end of the round, however many there are and however late they were
// placed.

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Scene.h"
#include "game/abilities/deployables/ProjectileBase.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/backend/title/TitleRecords.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

using State = GameModeBase::GameModeState;

namespace
{

std::size_t CountPlaced()
{
	return engine::FindComponents<ProjectileBase>().size();
}

void EndRound(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1, AbilityType::TripMine,
	                            {.Duration = 60, .Cooldown = 2, .Range = 2, .Damage = 180, .Amount = 12});
	outBoard.Write("placed", "");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("begins the third"); }, 60.0));
	EXPECT_EQ(CountPlaced(), 2u);
	EXPECT_EQ(engine::FindComponent<TripMineProjectile>()->Range(), 2.0f) << "smaller than the range of its alarm";
	GameModeBase& mode = *GameManager::Instance()->GameMode();
	mode.SetSecondsLeft(0);
	ASSERT_TRUE(RunFramesUntil([&] { return mode.GameState() == State::Stats; }, 5.0));
	RunFrames(2.0);
	EXPECT_EQ(CountPlaced(), 2u) << "none can be placed after the round";
	ASSERT_TRUE(RunFramesUntil([&] { return mode.GameState() == State::RoundTwo; }, 60.0));
	EXPECT_EQ(CountPlaced(), 0u);
	outBoard.Write("second round", "");
}

void LayMines(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed"); }, 60.0));
	const auto isReady = [] {
		const AbilityManager* abilities = AbilityManager::CurrentClient();
		return abilities != nullptr && !abilities->GetAbilityHolders().empty() &&
		       abilities->GetAbilityHolders().front().m_ProgressHandler->State() ==
		           AbilityProgressHandler::AbilityState::Ready;
	};
	for (int i = 0; i < 3; ++i)
	{
		ASSERT_TRUE(RunFramesUntil(isReady, 20.0));
		RunFrames(1.0);
		client.Hold(engine::KeyCode::F);
		EXPECT_TRUE(RunFramesUntil([&] { return !isReady(); }, 3.0));
		client.Release(engine::KeyCode::F);
	}
	outBoard.Write("begins the third", "");
	ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has("second round"); }, 90.0));
	RunFrames(0.5);
	EXPECT_EQ(CountPlaced(), 0u);
}

} // namespace

TEST(PlacedThingsTest, AreRemovedAtTheEndOfTheRound)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", EndRound);
	processes.Add("Anna", LayMines);
	processes.Run();
}
