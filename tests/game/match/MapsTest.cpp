#include "apps/scripted/MapErrors.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Log.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSearch.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Light.h"
#include "game/ai/paths/Funnel2Modifier.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MapNames.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/tutorial/GameModeTutorial.h"

#include "tests/game/match/AllMaps.h"
#include "tests/game/match/HeistScene.h"
#include "tests/game/match/Walker.h"
#include "tests/game/match/search/MapSearch.h"
#include "tests/game/match/search/ReachedPlaces.h"
#include "tests/game/match/search/SimulatedPlayer.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <set>
#include <span>

using engine::CharacterController;
using engine::SceneObject;
using engine::Vector3;

// Each test runs on every map.
class MapsTest : public HeistScene, public testing::WithParamInterface<std::string>
{
protected:
	void SetUp() override
	{
		HeistScene::SetUp();
		engine::Network::LoadScene(GetParam());
		Run(0.1);
		// The match would change the drills' states.
		engine::FindComponent<GameModeBase>()->Holder().SetActive(false);
		SceneBlockersManager::Instance()->TurnSceneBlockersOn(false);
		Run(0.1);
	}

	// Whether the map is part of the rotation. A map under construction need not be complete.
	static bool IsInRotation()
	{
		constexpr auto& NAMES = GameDefs::MAP_NAMES;
		return std::find(NAMES.begin(), NAMES.end(), GetParam()) != NAMES.end();
	}
};

TEST_P(MapsTest, ObjectivesExistAndCanBeUsed)
{
	Human heister = AddHuman("Robin", MultiplayerDefs::Side::SideRed);
	const auto use = [&](const SceneObject& inPlace, float inDistance, const SceneObject* inFacing = nullptr) {
		const SceneObject& facing = inFacing != nullptr ? *inFacing : inPlace;
		heister.Body->SetPose(inPlace.Position() - facing.Forward() * inDistance, facing.Rotation());
		Run(0.5);
		return heister.Data->IsUsingTarget();
	};
	std::map<Drill::DrillDifficulty, int> kinds;
	int bags = 0;
	for (Drill* drill : engine::FindComponents<Drill>())
	{
		const int number = ++kinds[drill->Difficulty()];
		drill->SetState(Drill::DrillState::Waiting);
		EXPECT_TRUE(use(drill->Holder(), 1.0f)) << drill->Holder().Parent()->Name();
		// Each round uses only two of the small safes.
		bags += number <= 2 ? drill->Vault()->ContentCount() : 0;
		drill->SetState(Drill::DrillState::Finished);
		Run(0.2);
		EXPECT_TRUE(use(drill->Vault()->Holder(), 1.1f, &drill->Holder())) << drill->Holder().Parent()->Name();
		drill->SetState(Drill::DrillState::Disabled);
	}
	EXPECT_EQ(kinds[Drill::DrillDifficulty::Premium], 1);
	EXPECT_GE(kinds[Drill::DrillDifficulty::Standard], 2);

	Van& van = *engine::FindComponent<Van>();
	heister.Data->SetIsCarryingBag(true);
	EXPECT_TRUE(use(van.Holder(), 3.2f));
	// The van has room for all the loot.
	for (int i = 0; i < bags; ++i)
	{
		van.ShowBag();
	}
	const std::vector<SceneObject*>& places = van.Holder().Find("Loot")->Children();
	EXPECT_EQ(std::count_if(places.begin(), places.end(), [](const SceneObject* inBag) { return inBag->IsActive(); }),
	          bags);
}

// Players can't stand inside the drill or in the ring of the vault's gate, which would block their view.
TEST_P(MapsTest, PlayersStandInFrontOfADrillToUseIt)
{
	for (const Drill* drill : engine::FindComponents<Drill>())
	{
		const SceneObject& place = drill->Holder();
		for (const float aside : {-1.2f, 0.0f, 1.2f})
		{
			SceneObject& walker = MakeWalker(place.Position() + place.Rotation() * Vector3(aside, 0.0f, -2.0f));
			WalkTo(walker, place.Position() + place.Forward() * 0.6f);
			const Vector3 way = walker.Position() - place.Position();
			EXPECT_GT(way.Length(), 0.65f) << place.Parent()->Name() << " from " << aside;
			EXPECT_LT(engine::Dot(way, place.Forward()), 0.3f) << place.Parent()->Name() << " from " << aside;
			walker.Destroy();
			Run(0.05);
		}
	}
}

TEST_P(MapsTest, DrillsCannotBeUsedThroughTheWallBehindTheSafe)
{
	Human heister = AddHuman("Robin", MultiplayerDefs::Side::SideRed);
	for (Drill* drill : engine::FindComponents<Drill>())
	{
		drill->SetState(Drill::DrillState::Waiting);
		const SceneObject& place = drill->Holder();
		heister.Body->SetPose(drill->Vault()->Holder().Position() + place.Forward() * 1.3f,
		                      place.Rotation() * engine::Quaternion::FromEuler({0.0f, 180.0f, 0.0f}));
		Run(0.1);
		EXPECT_FALSE(heister.Data->IsUsingTarget()) << place.Parent()->Name();
	}
}

TEST_P(MapsTest, AlarmLightsFlashWhileDrillingAndWhileTheVaultIsOpen)
{
	const auto drills = engine::FindComponents<Drill>();
	Drill& drill = **std::find_if(drills.begin(), drills.end(), [](const Drill* inDrill) {
		return inDrill->Difficulty() == Drill::DrillDifficulty::Premium;
	});
	const SceneObject& siren = *drill.Holder().Parent()->Find("Siren/Flash");
	const auto* alarm = engine::FindObject("Lights")->Find("Vault/Alarm")->GetComponent<engine::Light>();
	// How often the light changes in five seconds.
	const auto countFlashes = [&](const engine::Light& inLamp) {
		int flashes = 0;
		for (int i = 0; i < 50; ++i)
		{
			const bool wasOn = inLamp.IsEnabled();
			Run(0.1);
			flashes += wasOn != inLamp.IsEnabled() ? 1 : 0;
		}
		return flashes;
	};
	drill.SetState(Drill::DrillState::Waiting);
	EXPECT_FALSE(siren.IsActive());
	EXPECT_FALSE(alarm->IsEnabled());
	drill.SetState(Drill::DrillState::Drilling);
	EXPECT_TRUE(siren.IsActive());
	EXPECT_GT(countFlashes(*siren.Find("Light")->GetComponent<engine::Light>()), 6);
	EXPECT_EQ(countFlashes(*alarm), 0);
	drill.SetState(Drill::DrillState::Finished);
	EXPECT_FALSE(siren.IsActive());
	EXPECT_GT(countFlashes(*alarm), 6);
	for (int i = 0; i < 20 && !alarm->IsEnabled(); ++i)
	{
		Run(0.1);
	}
	ASSERT_TRUE(alarm->IsEnabled());
	drill.Vault()->SetContentCount(0);
	EXPECT_FALSE(alarm->IsEnabled()) << "the alarm ends with the last bag";
	drill.SetState(Drill::DrillState::Initialize);
	EXPECT_FALSE(alarm->IsEnabled());
	EXPECT_EQ(countFlashes(*alarm), 0);
}

TEST_P(MapsTest, SafesDetectPlayersInRange)
{
	SceneObject& player = *engine::Template::Load("Players/Server").Instantiate();
	player.SetLayer(9);
	player.SetActive(true);
	for (const Drill* drill : engine::FindComponents<Drill>())
	{
		EXPECT_FALSE(drill->IsInRange());
		player.SetPosition(drill->Holder().Position());
		Run(0.1);
		EXPECT_TRUE(drill->IsInRange()) << drill->Holder().Parent()->Name();
	}
}

TEST_P(MapsTest, PlayersCanWalkThroughFloorLengthGlass)
{
	SceneObject& player = *engine::Template::Load("Players/Server").Instantiate();
	player.SetLayer(9);
	player.SetActive(true);
	for (const GlassStatus* glass : engine::FindComponents<GlassStatus>())
	{
		const SceneObject& pane = glass->Holder();
		const float sill = pane.Position().Y - pane.WorldScale().Y / 2.0f;
		if (sill > 0.1f)
		{
			continue;
		}
		Vector3 start = pane.Position() - pane.Forward() * 1.1f;
		start.Y = 0.05f;
		player.SetPosition(start);
		for (int i = 0; i < 30; ++i)
		{
			player.GetComponent<CharacterController>()->SimpleMove(pane.Forward() * 4.0f);
			Run(1.0 / 30.0);
		}
		EXPECT_EQ(glass->GetStatus(), GlassState::Broken) << "at " << start.X << ' ' << start.Z;
		EXPECT_GT(Dot(player.Position() - start, pane.Forward()), 2.0f) << "at " << start.X << ' ' << start.Z;
	}
}

// Otherwise bullet holes would be left floating in the air.
TEST_P(MapsTest, SurfacesWithBulletHolesNeitherMoveNorBreak)
{
	std::map<std::string, std::pair<engine::Ref<SceneObject>, Vector3>> surfaces;
	for (const SoundParticleMaterial* surface : engine::FindComponents<SoundParticleMaterial>())
	{
		SceneObject& object = surface->Holder();
		if (surface->DoDecal())
		{
			surfaces[object.Parent()->Name() + "/" + object.Name()] = {object, object.TransformPoint(Vector3::One())};
		}
	}
	EXPECT_GT(surfaces.size(), 10u);
	for (engine::ClipPlayer* door : engine::FindComponents<engine::ClipPlayer>())
	{
		door->Play();
	}
	for (ObjectStatus* pane : engine::FindComponents<ObjectStatus>())
	{
		pane->DoDamage(10000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	}
	Run(2.5); // the vault opens slowly
	for (const auto& [name, surface] : surfaces)
	{
		const auto& [object, corner] = surface;
		ASSERT_TRUE(object && object->IsActive()) << name;
		EXPECT_LT(engine::Distance(object->TransformPoint(Vector3::One()), corner), 0.01f) << name;
	}
}

TEST_P(MapsTest, SpawnPointsAreFreeOfObstacles)
{
	const std::vector<PlayerRespawnPoint*> points = engine::FindComponents<PlayerRespawnPoint>(true);
	EXPECT_GE(points.size(), 24u);
	for (const PlayerRespawnPoint* point : points)
	{
		const Vector3 feet = point->Holder().Position();
		EXPECT_TRUE(engine::PhysicsWorld::OverlapSphere(feet + Vector3(0.0f, 0.5f, 0.0f), 0.4f).empty())
		    << point->Holder().Name();
		EXPECT_TRUE(engine::PhysicsWorld::OverlapSphere(feet + Vector3(0.0f, 1.5f, 0.0f), 0.4f).empty())
		    << point->Holder().Name();
		EXPECT_TRUE(engine::PhysicsWorld::Raycast({feet, -Vector3::Up()}, 0.2f)) << point->Holder().Name();
	}
}

TEST_P(MapsTest, UnreachableAndMissingObjectivesAreReported)
{
	EXPECT_THAT(FindMapErrors(), testing::IsEmpty());
	const auto lift = [](SceneObject& outObject) {
		outObject.SetPosition(outObject.Position() + Vector3(0.0f, 50.0f, 0.0f));
	};
	lift(*engine::FindObject("FirstRed1"));
	SceneObject::Create("Misspelt").AddComponent<Drill>();
	for (const Drill* drill : engine::FindComponents<Drill>())
	{
		if (drill->Difficulty() == Drill::DrillDifficulty::Premium)
		{
			lift(*drill->Holder().Parent());
		}
		else if (drill->Vault() != nullptr)
		{
			drill->Holder().Parent()->Destroy();
		}
	}
	engine::FindComponent<Van>()->Holder().Destroy();
	Run(0.05);
	using testing::StartsWith;
	EXPECT_THAT(FindMapErrors(),
	            testing::UnorderedElementsAre(StartsWith("bots can't walk from the spawn point FirstRed1 at "),
	                                          StartsWith("bots can't walk to the safe "),
	                                          StartsWith("there is no safe for the drill Misspelt at "),
	                                          "a match needs a vault and two safes, but there are 1 and 0",
	                                          "there is no van for the loot"));
}

TEST_P(MapsTest, NoFenceDividesTheSpawnAreaOfASide)
{
	SceneBlockersManager::Instance()->TurnSceneBlockersOn(true);
	Run(0.1);
	for (const char* side : {"FirstRed", "FirstBlue"})
	{
		std::vector<Vector3> eyes;
		for (const PlayerRespawnPoint* point : engine::FindComponents<PlayerRespawnPoint>(true))
		{
			if (point->Holder().Name().starts_with(side))
			{
				eyes.push_back(point->Holder().Position() + Vector3(0.0f, 3.5f, 0.0f)); // above the van
			}
		}
		ASSERT_GE(eyes.size(), 6u);
		for (const Vector3& eye : std::span(eyes).subspan(1))
		{
			const Vector3 way = eye - eyes.front();
			EXPECT_FALSE(engine::PhysicsWorld::Raycast({eyes.front(), way.Normalized()}, way.Length())) << side;
		}
	}
}

TEST_P(MapsTest, SafesCannotBeReachedBeforeTheRound)
{
	constexpr long MAX_STEPS = 3'000'000; // enough to cover the whole map
	constexpr float NEAR = 3.0f;          // metres
	SceneBlockersManager::Instance()->TurnSceneBlockersOn(true);
	Run(0.1);
	for (const char* start : {"FirstRed1", "FirstBlue1"})
	{
		const Vector3 place = engine::FindObject(start)->Position();
		SimulatedPlayer player(place);
		ReachedPlaces places(player, [](int) {});
		places.BeginAt(place);
		places.Search(MAX_STEPS);
		EXPECT_GT(places.All().size(), 1000u);
		for (const Drill* drill : engine::FindComponents<Drill>())
		{
			const auto isNear = [&](const ReachedPlaces::Place& inPlace) {
				return engine::Distance(inPlace.At, drill->Holder().Position()) < NEAR;
			};
			EXPECT_TRUE(std::none_of(places.All().begin(), places.All().end(), isNear))
			    << start << " to " << drill->Holder().Parent()->Name();
		}
	}
}

TEST_P(MapsTest, FencesStandUntilTheRoundBeginsAndAreReplicated)
{
	auto& manager = *SceneBlockersManager::Instance();
	const SceneObject& fence = *manager.Holder().Find("StreetFence");
	const engine::NetEntity& entity = *manager.GetComponent<engine::NetEntity>();
	manager.TurnSceneBlockersOn(true);
	EXPECT_TRUE(fence.IsActive());
	manager.TurnSceneBlockersOn(false);
	EXPECT_FALSE(fence.IsActive());
	// The entity replicates for five seconds, and from then on for one second in six.
	std::string story;
	for (int i = 0; i < 18; ++i)
	{
		story += entity.IsFrozen() ? '.' : '!';
		Run(1.0);
	}
	EXPECT_EQ(story, "!!!!!.....!.....!.");
}

TEST_P(MapsTest, BotsCanUseAllOffMeshLinks)
{
	ASSERT_NE(engine::Navigation::Mesh(), nullptr);
	const std::vector<engine::NavigationLink*> links = engine::FindComponents<engine::NavigationLink>();
	EXPECT_FALSE(links.empty());
	for (const engine::NavigationLink* link : links)
	{
		engine::NavigationPath path(1, link->StartPoint(), link->EndPoint());
		engine::FindPath(*engine::Navigation::Mesh(), {}, path);
		EXPECT_FALSE(path.HasError) << link->Holder().Name();
		ASSERT_EQ(path.Links.size(), 1u) << link->Holder().Name();
		EXPECT_TRUE(path.Links.front() == link) << link->Holder().Name();
	}
}

TEST_P(MapsTest, NoLaneIsAMuchLongerWayForBots)
{
	constexpr int LANES = 7; // with one player
	auto& funnel = SceneObject::Create("Lane").AddComponent<Funnel2Modifier>();
	float worst = 1.0f;
	for (const PlayerRespawnPoint* start : engine::FindComponents<PlayerRespawnPoint>(true))
	{
		for (const Drill* drill : engine::FindComponents<Drill>(true))
		{
			float shortest = 0.0f;
			for (int lane = 0; lane < LANES; ++lane)
			{
				funnel.SetIndex(lane);
				engine::NavigationPath path(1, start->Holder().Position(), drill->Holder().Position());
				engine::FindPath(*engine::Navigation::Mesh(), {.Funnel = &funnel}, path);
				shortest = lane == 0 ? path.Cost : shortest;
				worst = std::max(worst, path.Cost / shortest);
			}
		}
	}
	EXPECT_LT(worst, 1.1f);
}

TEST_P(MapsTest, NoPathIsAMuchLongerWayThanBack)
{
	const auto costOf = [](const Vector3& inFrom, const Vector3& inTo) {
		engine::NavigationPath path(1, inFrom, inTo);
		engine::FindPath(*engine::Navigation::Mesh(), {.TraversableTags = 0}, path); // some links are one-way
		return path.Cost;
	};
	float worst = 1.0f;
	for (const PlayerRespawnPoint* start : engine::FindComponents<PlayerRespawnPoint>(true))
	{
		for (const Drill* drill : engine::FindComponents<Drill>(true))
		{
			const Vector3 place = start->Holder().Position();
			const float there = costOf(place, drill->Holder().Position());
			const float back = costOf(drill->Holder().Position(), place);
			worst = std::max({worst, there / back, back / there});
		}
	}
	EXPECT_LT(worst, 1.3f);
}

// Points one metre beyond the upper ends of the ramps on which characters climb the stairs.
std::vector<Vector3> TopsOfStairs()
{
	constexpr float NARROWEST = 1.0f; // metres; narrower ones are handrails
	constexpr float STEEPNESS = 0.3f;
	std::vector<Vector3> tops;
	for (const engine::BoxCollider* box : engine::FindComponents<engine::BoxCollider>())
	{
		const SceneObject& slope = box->Holder();
		const Vector3 ahead = slope.Forward();
		if (slope.Parent() != nullptr && slope.Parent()->Name() == "Solids" && ahead.Y > STEEPNESS &&
		    box->Size().X > NARROWEST)
		{
			const Vector3 end = slope.TransformPoint({0.0f, box->Size().Y / 2.0f, box->Size().Z / 2.0f});
			tops.push_back(end + Vector3(ahead.X, 0.0f, ahead.Z).Normalized());
		}
	}
	return tops;
}

TEST_P(MapsTest, BotsCanUseAllStairsBothWays)
{
	constexpr float THERE = 0.5f; // metres
	const auto leads = [](const Vector3& inFrom, const Vector3& inTo) {
		engine::NavigationPath path(1, inFrom, inTo);
		engine::FindPath(*engine::Navigation::Mesh(), {}, path);
		return !path.HasError && engine::Distance(path.Points.front(), inFrom) < THERE &&
		       engine::Distance(path.Points.back(), inTo) < THERE;
	};
	const std::vector<Vector3> tops = TopsOfStairs();
	if (IsInRotation())
	{
		EXPECT_EQ(tops.empty(), GetParam() == "HarborBank") << "all others have an upper floor";
	}
	for (const Vector3& top : tops)
	{
		for (const PlayerRespawnPoint* start : engine::FindComponents<PlayerRespawnPoint>(true))
		{
			const Vector3 place = start->Holder().Position();
			EXPECT_TRUE(leads(place, top)) << start->Holder().Name() << " to " << top.X << ' ' << top.Y << ' ' << top.Z;
			EXPECT_TRUE(leads(top, place))
			    << start->Holder().Name() << " from " << top.X << ' ' << top.Y << ' ' << top.Z;
		}
	}
}

// Floors have a surface type that matches their look. Maps of the rotation have stone and something softer.
TEST_P(MapsTest, FloorsAreLevelAndHaveSeveralSurfaceTypes)
{
	std::set<SoundParticleTable::Material> surfaces;
	for (float x = 30.0f; x < 90.0f; x += 0.25f)
	{
		for (float z = 32.0f; z < 90.0f; z += 0.25f)
		{
			// Same query as for footsteps.
			const auto hit = engine::PhysicsWorld::Raycast({{x, 0.05f, z}, -Vector3::Up()}, 0.1f, 1);
			if (hit && hit->Collider->Bounds().Max().Y < 0.04f)
			{
				EXPECT_NEAR(hit->Point.Y, 0.0f, 0.001f) << x << ' ' << z;
				const auto* surface = hit->Collider->GetComponent<SoundParticleMaterial>();
				surfaces.insert(surface != nullptr ? surface->GetMaterial() : SoundParticleTable::Material::Default);
			}
		}
	}
	if (IsInRotation())
	{
		EXPECT_GE(surfaces.size(), 3u);
		EXPECT_TRUE(surfaces.contains(SoundParticleTable::Material::Paper)) << "a carpet";
	}
}

// tools/search-map runs the same search for minutes.
TEST_P(MapsTest, PlayersCannotLeaveTheMapOrGetStuck)
{
	MapSearch search(GetParam());
	search.Go(1.0f, 1'200'000);
	EXPECT_GT(search.Places().All().size(), 1000u);
	EXPECT_EQ(search.Faults(), "");
}

TEST_P(MapsTest, GrenadesEnterRoomsOnlyThroughOpenings)
{
	MapSearch search(GetParam());
	search.Go(2.0f, 0);
	search.Throw(2000);
	EXPECT_EQ(search.Faults(), "");
}

INSTANTIATE_TEST_SUITE_P(Maps, MapsTest, testing::ValuesIn(AllMaps()), [](const auto& inInfo) { return inInfo.param; });

class HarborBankTest : public HeistScene
{
};

TEST_F(HarborBankTest, SeaKillsDespiteSpawnProtection)
{
	engine::Network::LoadScene("HarborBank");
	Run(0.1);
	engine::FindComponent<GameModeBase>()->Holder().SetActive(false);
	SceneObject& player = *engine::Template::Load("Players/Server").Instantiate();
	player.SetLayer(9);
	player.SetActive(true);
	// Through the gap in the railing, still with spawn protection.
	player.SetPosition({76.0f, 0.05f, 31.0f});
	const engine::Ref<PlayerStatus> status = player.GetComponent<PlayerStatus>();
	status->m_RemoveHPSPWhenDamaged = false;
	const auto isAlive = [&status] { return status && !status->IsDeath(); };
	for (int i = 0; i < 60 && isAlive(); ++i)
	{
		player.GetComponent<CharacterController>()->SimpleMove({0.0f, 0.0f, -5.0f});
		Run(1.0 / 30.0);
	}
	EXPECT_FALSE(isAlive());
}

// From there, players would see through the wall above the vault.
TEST_F(HarborBankTest, PlayersCannotClimbOnTheVaultsDrill)
{
	const MapSearch map("HarborBank", MapSearch::Vaults::BeingDrilled);
	SimulatedPlayer player(engine::FindComponent<PlayerRespawnPoint>(true)->Holder().Position());
	ReachedPlaces places(player, [](int) {});
	places.BeginAt({55.5f, 1.05f, 68.6f}); // on the plant pots beside the gate
	places.BeginAt({64.5f, 1.05f, 68.6f});
	places.Search(1'500'000);
	EXPECT_GT(places.All().size(), 1000u);
	EXPECT_TRUE(std::none_of(places.All().begin(), places.All().end(), [](const ReachedPlaces::Place& inPlace) {
		return std::abs(inPlace.At.X - 60.0f) < 2.0f && std::abs(inPlace.At.Z - 69.0f) < 1.5f && inPlace.At.Y > 1.5f;
	}));
}

// By the front doors, through the rooms on both sides, and directly in front of the vault.
TEST_F(HarborBankTest, TutorialOfficerAppearsWhicheverWayThePlayerEntersTheHall)
{
	using Step = GameModeTutorial::TutorialModeState;
	GameDefs::GameMode::SetModeType(GameDefs::GameMode::GameModeType::Tutorial);
	for (const Vector3 place :
	     {Vector3{60.0f, 0.1f, 50.8f}, {49.5f, 0.1f, 60.0f}, {70.5f, 0.1f, 60.0f}, {60.0f, 0.1f, 68.5f}})
	{
		engine::Network::LoadScene("HarborBank");
		Run(0.1);
		const auto& lesson = dynamic_cast<GameModeTutorial&>(*GameManager::CurrentGameMode());
		SceneObject& learner = *engine::Template::Load("Players/Server").Instantiate(place, {});
		ASSERT_EQ(lesson.TutorialState(), Step::Scene0RoundOne);
		learner.SetActive(true);
		Run(0.2);
		EXPECT_EQ(lesson.TutorialState(), Step::Scene1FirstCop) << place.X << ' ' << place.Z;
	}
}
