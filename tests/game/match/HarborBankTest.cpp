/*
 * Checks the map HarborBank itself: that its routes can be walked, its objectives used, its spawn
 * points are clear, its water is deadly and its fences switch. RouteTest needs only the loaded
 * scene and a walker that goes from point to point. HarborBankTest loads the map on a running
 * server and turns the match's own logic off, so that drills and fences change only when a test
 * says so. Coordinates are mostly offsets from MIDDLE.
 */
#include "engine/core/Log.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/net/entities/world/SceneBlockersManager.h"

#include "tests/game/match/HeistScene.h"
#include "tests/game/match/Walker.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>

using engine::CharacterController;
using engine::SceneObject;
using engine::Vector3;

namespace
{

// Added to each route point: {-16, 0, -23} lies at (44, 0, 37) in the scene.
constexpr Vector3 MIDDLE{60.0f, 0.0f, 60.0f};

struct Route
{
	const char* Name;
	std::vector<Vector3> Points; // from the middle of the map

	// GoogleTest finds this by its name and prints the route's name with a failure, instead of the
	// raw bytes of the struct.
	friend void PrintTo(const Route& inRoute, std::ostream* outText) { *outText << inRoute.Name; }
};

class RouteTest : public testing::TestWithParam<Route>
{
};

} // namespace

TEST_P(RouteTest, IsFree)
{
	engine::Scenes::Load("HarborBank");
	RunSeconds(0.2);
	const std::vector<Vector3>& points = GetParam().Points;
	SceneObject& walker = MakeWalker(MIDDLE + points.front());
	for (std::size_t i = 1; i < points.size(); ++i)
	{
		// ASSERT ends the test at the first stretch that is blocked, since the later ones would
		// start from the wrong place. The message gives the place relative to MIDDLE, so it
		// compares directly with the table.
		ASSERT_TRUE(WalkTo(walker, MIDDLE + points[i]))
		    << "between points " << i - 1 << " and " << i << " he gets as far as " << (walker.Position() - MIDDLE).X
		    << " " << (walker.Position() - MIDDLE).Z;
	}
}

INSTANTIATE_TEST_SUITE_P(
    HarborBank, RouteTest,
    ::testing::Values(
        Route{"FromTheVanToTheVault",
              {{-16, 0, -23}, {-12, 0, -18}, {-2, 0, -18}, {-2, 0, -12}, {-9.5f, 0, -3}, {-10, 0, 3}, {0, 0, 7}}},
        Route{"FromTheHallToTheOfficeSafe",
              {{-2, 0, -18}, {-2, 0, -12}, {-10, 0, -8}, {-14, 0, -8}, {-17.6f, 0, -10.5f}}},
        Route{"ThroughTheWestWing", {{-14, 0, -8}, {-14, 0, -4}, {-18, 0, 0}, {-18, 0, 4}, {-14, 0, 4}, {-8, 0, 4}}},
        Route{"FromTheYardToTheVault",
              {{15, 0, 24}, {14, 0, 16}, {10, 0, 16}, {10, 0, 12}, {10, 0, 8}, {2, 0, 7.5f}, {0, 0, 9}}},
        Route{"FromTheYardToTheCountingRoom", {{15, 0, 24}, {14, 0, 16}, {14, 0, 11}, {17.6f, 0, 6}}},
        Route{"ThroughTheSideDoor", {{25, 0, -4}, {18, 0, -4}, {12, 0, -4}, {10, 0, -4}, {10, 0, 4}, {14, 0, 4}}},
        Route{
            "RoundTheBank",
            {{-25, 0, -16}, {-25, 0, 20}, {0, 0, 21.5f}, {25, 0, 20}, {25, 0, -16}, {0, 0, -18.5f}, {-25, 0, -18.5f}}}),
    [](const auto& inInfo) { return inInfo.param.Name; });

class HarborBankTest : public HeistScene
{
protected:
	// The server must run before the scene is loaded through the network. The first Run lets the
	// scene's objects start before they are looked up, the second lets the switched-off match and
	// fences take effect.
	void SetUp() override
	{
		HeistScene::SetUp();
		engine::Network::LoadScene("HarborBank");
		Run(0.1);
		// The match would change the drills' states meanwhile.
		engine::FindComponent<GameModeBase>()->Holder().SetActive(false);
		SceneBlockersManager::Instance()->TurnSceneBlockersOn(false);
		Run(0.1);
	}
};

TEST_F(HarborBankTest, HasAMatchsObjectivesAndHumansCanUseThem)
{
	Human heister = AddHuman("Robin", MultiplayerDefs::Side::SideRed);
	// Stands the heister inDistance behind the place, seen along its forward direction, and turns
	// him the same way, so that he faces it. Half a second later he must have noticed the target
	// by himself.
	const auto use = [&](const SceneObject& inPlace, float inDistance) {
		heister.Body->SetPose(inPlace.Position() - inPlace.Forward() * inDistance, inPlace.Rotation());
		Run(0.5);
		return heister.Data->IsUsingTarget();
	};
	std::map<Drill::DrillDifficulty, int> kinds;
	int bags = 0;
	for (Drill* drill : engine::FindComponents<Drill>())
	{
		// A missing key starts at 0, so the first drill of a difficulty counts as 1.
		++kinds[drill->Difficulty()];
		// Each drill must be usable twice: while it waits to be started and, from closer by, once
		// it has finished and the vault's content can be fetched.
		drill->SetState(Drill::DrillState::Waiting);
		EXPECT_TRUE(use(drill->Holder(), 0.5f)) << drill->Holder().Parent()->Name();
		bags += drill->Vault()->ContentCount();
		drill->SetState(Drill::DrillState::Finished);
		Run(0.2);
		EXPECT_TRUE(use(drill->Holder(), 0.2f)) << drill->Holder().Parent()->Name();
		drill->SetState(Drill::DrillState::Disabled);
	}
	EXPECT_EQ(kinds[Drill::DrillDifficulty::Premium], 1);
	EXPECT_EQ(kinds[Drill::DrillDifficulty::Standard], 2);

	Van& van = *engine::FindComponent<Van>();
	// The van is tried with a bag on the heister's back, the state in which he has something to
	// deliver.
	heister.Data->SetIsCarryingBag(true);
	EXPECT_TRUE(use(van.Holder(), 3.2f));
	// All the loot finds its place.
	for (int i = 0; i < bags; ++i)
	{
		// One call for each piece of content counted in all the vaults. The equality below fails
		// if the van has too few places, and also if a bag was visible from the start.
		van.ShowBag();
	}
	const std::vector<SceneObject*>& places = van.Holder().Find("Loot")->Children();
	EXPECT_EQ(std::count_if(places.begin(), places.end(), [](const SceneObject* inBag) { return inBag->IsActive(); }),
	          bags);
}

TEST_F(HarborBankTest, SafesAndTheSeaTakeNoticeOfPlayers)
{
	SceneObject& player = *engine::Template::Load("Players/Server").Instantiate();
	player.SetLayer(9);
	player.SetActive(true);
	for (const Drill* drill : engine::FindComponents<Drill>())
	{
		// The player still stands at the drill before, so this also shows that no drill reaches as
		// far as the next.
		EXPECT_FALSE(drill->IsInRange());
		player.SetPosition(drill->Holder().Position());
		Run(0.1);
		EXPECT_TRUE(drill->IsInRange()) << drill->Holder().Parent()->Name();
	}
	// Through the gap in the railing, still protected after coming back to life.
	player.SetPosition(MIDDLE + Vector3(16.0f, 0.05f, -29.0f));
	auto& status = *player.GetComponent<PlayerStatus>();
	status.m_RemoveHPSPWhenDamaged = false;
	// At most 60 steps of 1/30 s, thus two seconds. At 5 m/s that is up to 10 m towards -Z, and
	// the loop ends early with the death.
	for (int i = 0; i < 60 && !status.IsDeath(); ++i)
	{
		player.GetComponent<CharacterController>()->SimpleMove({0.0f, 0.0f, -5.0f});
		Run(1.0 / 30.0);
	}
	EXPECT_TRUE(status.IsDeath());
}

TEST_F(HarborBankTest, NobodyAppearsInsideOfSomething)
{
	const std::vector<PlayerRespawnPoint*> points = engine::FindComponents<PlayerRespawnPoint>(true);
	EXPECT_EQ(points.size(), 24u);
	for (const PlayerRespawnPoint* point : points)
	{
		const Vector3 feet = point->Holder().Position();
		// The two spheres cover heights from 0.1 to 0.9 m and from 1.1 to 1.9 m, about a standing
		// body. The lower one begins above the feet, so that the floor itself isn't taken for an
		// obstacle.
		EXPECT_TRUE(engine::PhysicsWorld::OverlapSphere(feet + Vector3(0.0f, 0.5f, 0.0f), 0.4f).empty())
		    << point->Holder().Name();
		EXPECT_TRUE(engine::PhysicsWorld::OverlapSphere(feet + Vector3(0.0f, 1.5f, 0.0f), 0.4f).empty())
		    << point->Holder().Name();
		// There must be ground at most 0.2 m below, or the player would fall on appearing.
		EXPECT_TRUE(engine::PhysicsWorld::Raycast({feet, -Vector3::Up()}, 0.2f)) << point->Holder().Name();
	}
}

TEST_F(HarborBankTest, FencesStandUntilARoundBeginsAndClientsHearOfIt)
{
	auto& manager = *SceneBlockersManager::Instance();
	const SceneObject& fence = *manager.Holder().Find("StreetFence1");
	const engine::NetEntity& entity = *manager.GetComponent<engine::NetEntity>();
	manager.TurnSceneBlockersOn(true);
	EXPECT_TRUE(fence.IsActive());
	// The last change before the story begins, so its first five seconds are counted from here.
	manager.TurnSceneBlockersOn(false);
	EXPECT_FALSE(fence.IsActive());
	// The entity speaks for five seconds, and for one in six from then on.
	std::string story;
	for (int i = 0; i < 18; ++i)
	{
		// One sign for each second, taken before the second passes: '!' at 0 to 4, then at 10 and
		// 16.
		story += entity.IsFrozen() ? '.' : '!';
		Run(1.0);
	}
	EXPECT_EQ(story, "!!!!!.....!.....!.");
}
