#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Template.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSearch.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/ai/cover/Cover.h"
#include "game/ai/cover/CoverManager.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/nodes/abilities/AbilityNodes.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"
#include "game/ai/nodes/moving/MoveToTargetNodes.h"
#include "game/ai/nodes/objectives/MoveToSafeNodes.h"
#include "game/ai/nodes/objectives/SafeNodes.h"
#include "game/ai/paths/AnimatorLink.h"
#include "game/ai/paths/LevelNavigation.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/heist/Van.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/server/builds/ClientInventory.h"
#include "game/weapons/bots/AIAbilityBase.h"
#include "game/weapons/bots/AIAbilityProjectile.h"
#include "game/weapons/bullets/Bullet.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"

#include "tests/game/match/ServerMatch.h"
#include "tests/support/PlacedMatch.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using engine::Navigation;
using engine::Vector3;
namespace AssetLoaders = Fetchwell::AssetLoading::AssetLoaders;

namespace
{

class BotsTest : public ServerMatch
{
protected:
	static std::vector<const BotHolder*> Bots()
	{
		const auto all = GameModeAIManager::Instance()->GetAllAIs();
		return {all.begin(), all.end()};
	}
	static HumanMemory& MemoryOf(const BotHolder& inBot)
	{
		return inBot.m_AICharacterSceneObject->GetComponentInChildren<HumanBrain_Component>(true)
		    ->GetBrainSpecific()
		    ->HumanMemory();
	}
	static const BotHolder* FirstHeister()
	{
		const auto bots = Bots();
		return *std::find_if(bots.begin(), bots.end(),
		                     [](const BotHolder* inBot) { return inBot->m_Side == MultiplayerDefs::Side::SideRed; });
	}
};

} // namespace

TEST_F(BotsTest, EverySafeIsReachableFromEverySpawnPoint)
{
	StartDuel();
	Run(1.0);
	ASSERT_NE(Navigation::Mesh(), nullptr);
	int ways = 0;
	for (const PlayerRespawnPoint* start : engine::FindComponents<PlayerRespawnPoint>())
	{
		for (const Drill* drill : engine::FindComponents<Drill>())
		{
			const Vector3 goal = drill->Holder().Position();
			engine::NavigationPath path(1, start->Holder().Position(), goal);
			engine::FindPath(*Navigation::Mesh(), {}, path);
			ASSERT_FALSE(path.HasError) << start->Holder().Name() << " to " << drill->Holder().Name();
			EXPECT_LT(engine::Distance(path.Points.back(), goal), 1.5f)
			    << start->Holder().Name() << " to " << drill->Holder().Name();
			++ways;
		}
	}
	EXPECT_GT(ways, 0);
}

TEST_F(BotsTest, CoversAreOnReachableGround)
{
	StartDuel();
	Run(1.0);
	std::size_t count = 0;
	std::size_t halves = 0;
	for (const auto& covers : *CoverManager::GetActiveCovers())
	{
		for (const engine::Ref<Cover>& cover : *covers)
		{
			++count;
			const auto ground = Navigation::Mesh()->FindNearest(cover->Position(), {0.3f, 0.5f, 0.3f});
			ASSERT_TRUE(ground);
			EXPECT_LT(engine::Distance(ground->Position, cover->Position()), 0.5f);
			if (const Cover* other = cover->LinkedCover())
			{
				++halves;
				EXPECT_EQ(other->LinkedCover(), cover.Get());
				EXPECT_LT(engine::Distance(other->Position(), cover->Position()), 1.0f);
			}
		}
	}
	EXPECT_GT(count, 50U);
	EXPECT_GT(halves, 0U);
}

// A bot that stands on the stairs above would count as being there, and never reach the cover.
TEST_F(BotsTest, NoCoverIsUnderStairs)
{
	StartDuel("StripMall");
	Run(1.0);
	for (const auto& covers : *CoverManager::GetActiveCovers())
	{
		for (const engine::Ref<Cover>& cover : *covers)
		{
			const Vector3 place = cover->Position();
			EXPECT_FALSE(LevelNavigation::Raycast({place + Vector3::Up() * 0.2f, Vector3::Up()}, 1.4f))
			    << place.X << " " << place.Y << " " << place.Z;
		}
	}
}

TEST_F(BotsTest, CoversIgnoreFencesAndDoors)
{
	StartDuel();
	Run(1.0);
	const auto shotsFrom = [](Cover& inCover) {
		std::vector<bool> shots;
		for (float angle = 0.0f; angle < 6.2f; angle += 0.39f)
		{
			const Vector3 way(std::sin(angle), 0.0f, std::cos(angle));
			shots.push_back(Cover::CanShootAt(&inCover, inCover.Position() + way * 8.0f) > 0);
		}
		return shots;
	};
	std::vector<std::pair<engine::Ref<Cover>, std::vector<bool>>> covers;
	for (Cover* cover : engine::FindComponents<GroundCover>())
	{
		covers.emplace_back(*cover, shotsFrom(*cover));
	}
	// As it is in the middle of a round, when all of them are open.
	engine::FindComponent<SceneBlockersManager>()->Holder().SetActive(false);
	for (const MovingDoor* door : engine::FindComponents<MovingDoor>())
	{
		door->Holder().SetActive(false);
	}
	Run(0.1);
	for (const auto& [cover, shots] : covers)
	{
		engine::SceneObject& place = engine::SceneObject::Create("Later");
		place.SetPose(cover->Position(), cover->Holder().Rotation());
		EXPECT_EQ(shotsFrom(place.AddComponent<GroundCover>()), shots)
		    << cover->Position().X << " " << cover->Position().Z;
	}
}

TEST_F(BotsTest, BotsFillBothSidesAndLeaveTheirSpawnPoints)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(1.0);
	ASSERT_EQ(Bots().size(), 6U);
	std::vector<std::pair<engine::Ref<engine::SceneObject>, Vector3>> starts;
	for (const BotHolder* bot : Bots())
	{
		ASSERT_TRUE(bot->m_AICharacterSceneObject);
		starts.emplace_back(*bot->m_AICharacterSceneObject, bot->m_AICharacterSceneObject->Position());
	}
	Run(6.0);
	for (const auto& [body, start] : starts)
	{
		if (body)
		{
			EXPECT_GT(engine::Distance(body->Position(), start), 3.0f) << body->Name();
		}
	}
}

TEST_F(BotsTest, BotsJumpOffRoofs)
{
	StartDuel("StripMall");
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	BrainManager_Component::Instance()->StopBrainTicking();
	engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	auto& goal = static_cast<ResourceInstance<Vector3>&>(MemoryOf(*FirstHeister()).HumanResources->MovePosition);
	const auto& animator = *body.GetComponentInChildren<engine::Animator>();
	const BehaviorNode errand;
	const std::vector<FallLink*> edges = engine::FindComponents<FallLink>();
	EXPECT_FALSE(edges.empty());
	for (const FallLink* edge : edges)
	{
		SCOPED_TRACE(edge->StartPoint().X);
		body.SetPosition(edge->StartPoint() - edge->Holder().Forward() * 1.5f);
		goal.ForceUnlock();
		goal.TryToSetResourceTo(edge->EndPoint(), &errand);
		bool hasFallen = false;
		const auto isDown = [&] {
			hasFallen = hasFallen || animator.GetBool("Fall");
			return engine::Distance(body.Position(), edge->EndPoint()) < 1.0f;
		};
		EXPECT_TRUE(RunFramesUntil(isDown, 10.0, 1e6)) << body.Position().Y;
		EXPECT_TRUE(hasFallen);
		Run(1.0);
		EXPECT_FALSE(animator.GetBool("Fall"));
	}
}

TEST_F(BotsTest, RunningBotsDoNotTurnBackAfterAJump)
{
	StartDuel("MeridianBank");
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	BrainManager_Component::Instance()->StopBrainTicking();
	engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	HumanResources& resources = *MemoryOf(*FirstHeister()).HumanResources;
	const FallLink& edge = *engine::FindComponent<FallLink>();
	const Vector3 goal = edge.EndPoint() + edge.Holder().Forward() * 6.0f;
	body.SetPosition(edge.StartPoint() - edge.Holder().Forward() * 1.5f);
	const BehaviorNode errand;
	resources.MoveSpeed.TryToSetResourceTo(EnemyDefs::ActualHumanMoveSpeed::Fast, &errand);
	static_cast<ResourceInstance<Vector3>&>(resources.MovePosition).ForceUnlock();
	resources.MovePosition.TryToSetResourceTo(goal, &errand);
	// A bot that turns back is stopped by a desk.
	EXPECT_TRUE(RunFramesUntil([&] { return engine::Distance(body.Position(), goal) < 1.0f; }, 10.0, 1e6))
	    << body.Position().Z;
}

TEST_F(BotsTest, SentryGunOfABotFiresUntilTheEndOfTheRound)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	engine::SceneObject& owner = *FirstHeister()->m_AICharacterSceneObject;
	owner.SetPosition(PlacedMatch::ALLEY);
	owner.SetRotation({});
	auto& ability =
	    *engine::Template::Load("Abilities/AI_SentryGun").Instantiate(&owner)->GetComponent<AIAbilityBase>();
	ability.SetupAbility(AbilityType::SentryGun);
	ability.Holder().SetActive(true);
	ability.Execute();
	const engine::Ref<SentryGunProjectile> gun = engine::FindComponent<SentryGunProjectile>();
	ASSERT_TRUE(gun);
	EXPECT_GT(engine::Dot(gun->Holder().Position() - owner.Position(), owner.Forward()), 0.5f) << "ahead of the bot";
	const auto& mind = dynamic_cast<HumanBrain&>(*gun->GetComponentInChildren<BaseBrain_Component>()->GetBrain());
	EXPECT_EQ(mind.Side, MultiplayerDefs::Side::SideRed) << "the side of its owner";

	engine::SceneObject& target = *Client("Olga").m_PlayerSceneObject;
	target.SetPosition(gun->Holder().Position() + gun->Holder().Forward() * 4.0f);
	auto& status = *target.GetComponent<HumanStatus>();
	status.ResetHP(1e6f);
	const auto fires = [&] { return mind.HumanMemory().HumanResources->AttackShoot.GetValue(); };
	ASSERT_TRUE(RunFramesUntil(fires, 15.0, 1e6));
	EXPECT_TRUE(RunFramesUntil([&] { return status.ActualHP() < status.MaximumHP(); }, 2.0, 1e6));
	Mode().SetSecondsLeft(1);
	ASSERT_TRUE(RunUntil(State::Stats));
	Run(0.6);
	ASSERT_TRUE(gun);
	EXPECT_FALSE(fires());
}

TEST_F(BotsTest, RespawnDoesNotRechargeAnAbilityInUse)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	engine::SceneObject& bot = *FirstHeister()->m_AICharacterSceneObject;
	HumanMemory& memory = MemoryOf(*FirstHeister());
	const auto ability = [&]() -> AbilityWrapper& {
		memory.RefreshAbilityWrapperIfMissing();
		return *memory.HumanResources->Ability.GetValue();
	};
	ability().Ability()->m_Duration = 0.0f;
	ability().Ability()->m_RechargeTimerStart = -1000.0;
	ASSERT_TRUE(ability().IsAbilityAvailable());
	ability().ExecuteAbilityAndStartDurationTimer();
	bot.SetActive(false);
	bot.SetActive(true);
	ability().UpdateTimers();
	EXPECT_FALSE(ability().IsAbilityAvailable());
}

TEST_F(BotsTest, SentryGunsFireThroughGlassAndAVansOpenDoorButNotThroughTheVan)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	GameModeAIManager::Instance()->CleanUpAIs();
	engine::SceneObject& target = *Client("Robin").m_PlayerSceneObject;
	target.GetComponent<HumanStatus>()->m_RemoveHPSPWhenDamaged = false;
	const auto firesAt = [&](const Vector3& inGun, const Vector3& inTarget) {
		target.SetPosition(inTarget);
		engine::SceneObject& gun = AbilityBase::InstantiateWithMultiplayer(
		    engine::Template::Load("Entities/SentryGun"), AbilityToken(MultiplayerDefs::Team::Team1, Side::SideBlue));
		gun.SetPosition(inGun);
		gun.GetComponent<SentryGunProjectile>()->SetAutoExplodeAfter(60.0f);
		gun.GetComponent<SentryGunProjectile>()->SetFeatures(60.0f, 1);
		const auto& mind = dynamic_cast<HumanBrain&>(*gun.GetComponentInChildren<BaseBrain_Component>()->GetBrain());
		const bool fires =
		    RunFramesUntil([&] { return mind.HumanMemory().HumanResources->AttackShoot.GetValue(); }, 8.0, 1e6);
		gun.Destroy();
		Run(0.1);
		return fires;
	};
	const engine::SceneObject& van = engine::FindComponent<Van>()->Holder();
	const Vector3 behind = van.TransformPoint({1.4f, 0.1f, -8.0f});
	const float door = -2.57f;
	EXPECT_TRUE(firesAt(behind, van.TransformPoint({1.4f, 0.0f, door})));
	EXPECT_FALSE(firesAt(behind, van.TransformPoint({1.4f, 0.0f, door + 0.7f})));

	const engine::SceneObject& glassDoor = *engine::FindObject("Doors")->Find("Glass");
	EXPECT_TRUE(firesAt(glassDoor.TransformPoint({-0.8f, 0.1f, -6.0f}), glassDoor.TransformPoint({-0.8f, 0.0f, 6.0f})));
	EXPECT_EQ(glassDoor.GetComponent<MovingDoor>()->DoorActualState(), MovingDoor::ActualState::Closed);
}

TEST_F(BotsTest, BotStandingOnADrillStepsBackToUseIt)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	Drill& drill = *GameManager::CurrentGameMode()->ChosenDrills().front();
	FirstHeister()->m_AICharacterSceneObject->SetPosition(drill.Holder().Position() + drill.Holder().Right() * 0.3f);
	// The other bots need longer to get there.
	for (double time = 0.0; time < 7.0 && drill.State() == Drill::DrillState::Waiting; time += 0.1)
	{
		Run(0.1);
	}
	EXPECT_EQ(drill.State(), Drill::DrillState::Placing);
}

TEST_F(BotsTest, GuardLeavesForAnUnattendedSafe)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	HumanMemory& memory = MemoryOf(*FirstHeister());
	memory.Targets.RecommendedDrill.SetValue(GameManager::CurrentGameMode()->ChosenDrills().front());
	const auto& mayGo = memory.HumanResources->NextMoveToSafeTimeStamp;
	DesireGuardSafe guard(60, 65, memory);
	guard.OnDesireWin();
	EXPECT_GT(mayGo.GetValue(), engine::Time::Now());
	guard.OnTick(0.1f);
	EXPECT_EQ(guard.GetDesireAmount(), 0) << "the other safes have no drill yet";
	EXPECT_LT(mayGo.GetValue(), engine::Time::Now());

	std::size_t safe = 1;
	for (const BotHolder* bot : Bots())
	{
		if (bot->m_Side == MultiplayerDefs::Side::SideRed && bot != FirstHeister())
		{
			const auto& drills = GameManager::CurrentGameMode()->ChosenDrills();
			bot->m_AICharacterSceneObject->SetPosition(drills[safe++ % drills.size()]->Holder().Position());
		}
	}
	const Vector3 chosen = memory.Targets.RecommendedDrill.Value()->Holder().Position();
	for (const bool isThere : {false, true})
	{
		static_cast<ResourceInstance<bool>&>(memory.HumanResources->IsAfterGuardingSafe).SetValue(false);
		static_cast<ResourceInstance<bool>&>(memory.HumanResources->IsNearSafe).SetValue(true);
		// Without arriving anew: a fight may have led the bot away.
		FirstHeister()->m_AICharacterSceneObject->SetPosition(chosen + Vector3::Forward() * (isThere ? 1.0f : 8.0f));
		guard.OnTick(0.1f);
		EXPECT_EQ(guard.GetDesireAmount() > 0, isThere) << "teammates are at the others";
	}
}

TEST_F(BotsTest, BotReloadingInSightOfAnEnemyDoesNotApproachTheSafe)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	HumanMemory& memory = MemoryOf(*FirstHeister());
	const Drill& drill = *GameManager::CurrentGameMode()->ChosenDrills().front();
	body.SetPosition(drill.Holder().Position() - drill.Holder().Forward() * 2.4f);
	DesireMoveToNearSafe desire(40, memory);
	const auto wants = [&](bool inReloads, double inSawEnemy) {
		static_cast<ResourceReadOnlyInstance<bool>&>(memory.HumanResources->IsReloading).SetValue(inReloads);
		static_cast<ResourceInstance<double>&>(memory.HumanResources->EnemySeenTimeStamp).SetValue(inSawEnemy);
		desire.OnTick(0.1f);
		return desire.GetDesireAmount() > 0;
	};
	const double now = engine::Time::Now();
	EXPECT_TRUE(wants(false, now - 1.0));
	EXPECT_FALSE(wants(true, now - 1.0));
	EXPECT_TRUE(wants(true, now - 5.0)) << "the enemy has left";
}

TEST_F(BotsTest, BotLooksAtTheDrillOnTheLastSteps)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	HumanMemory& memory = MemoryOf(*FirstHeister());
	Drill& drill = *GameManager::CurrentGameMode()->ChosenDrills().front();
	memory.Targets.RecommendedDrill.SetValue(drill);
	BehaviorMoveToSafe walk(memory);
	for (const float distance : {6.0f, 2.5f})
	{
		body.SetPosition(drill.Holder().Position() + drill.Holder().Right() * distance);
		static_cast<ResourceInstance<Vector3>&>(memory.HumanResources->MovePosition).ForceUnlock();
		static_cast<ResourceInstance<Vector3>&>(memory.HumanResources->LookDirection).ForceUnlock();
		walk.OnTick(0.1f);
		const Vector3 look = memory.HumanResources->LookDirection.GetValue();
		EXPECT_NEAR(engine::Dot(look, drill.Holder().Right()), distance < 3.0f ? -1.0f : 0.0f, 0.01f) << distance;
	}
}

TEST_F(BotsTest, BotKeepsItsSafeThoughATeammateIsThere)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.2);
	BrainManager_Component::Instance()->StopBrainTicking();
	Run(0.5); // the brains of the current pass still tick
	std::vector<engine::SceneObject*> police;
	for (const BotHolder* bot : Bots())
	{
		if (bot->m_Side == MultiplayerDefs::Side::SideBlue)
		{
			police.push_back(bot->m_AICharacterSceneObject.Get());
		}
	}
	ASSERT_GE(police.size(), 2U);
	HumanMemory& memory =
	    police[0]->GetComponentInChildren<HumanBrain_Component>(true)->GetBrainSpecific()->HumanMemory();
	DesireMoveToSafe errand(55, memory);
	errand.OnTick(0.1f);
	const Drill* const safe = memory.Targets.RecommendedDrill.Value().Get();
	ASSERT_NE(safe, nullptr);
	police[1]->SetPosition(safe->Holder().Position());
	for (int i = 0; i < 4; ++i)
	{
		Run(1.0);
		errand.OnTick(0.1f);
		EXPECT_GT(errand.GetDesireAmount(), 0);
		EXPECT_EQ(memory.Targets.RecommendedDrill.Value().Get(), safe) << "no other safe needs the bot more";
	}
}

TEST_F(BotsTest, BotsIgnoreStoppedDrillsInExtraTime)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.2);
	BrainManager_Component::Instance()->StopBrainTicking();
	const auto& drills = Mode().ChosenDrills();
	const Drill::DrillState states[] = {Drill::DrillState::Jammed, Drill::DrillState::Drilling,
	                                    Drill::DrillState::Waiting};
	for (std::size_t i = 0; i < drills.size(); ++i)
	{
		drills[i]->SetState(states[i]);
		drills[i]->SetIsExtraTime(true);
	}
	Drill& running = *drills[1];
	for (const BotHolder* bot : Bots())
	{
		HumanMemory& memory = MemoryOf(*bot);
		DesireMoveToSafe errand(55, memory);
		errand.OnTick(0.1f);
		for (const auto& drill : drills)
		{
			memory.Targets.RecommendedDrill.SetValue(drill);
			static_cast<ResourceInstance<bool>&>(memory.HumanResources->IsAfterGuardingSafe).SetValue(true);
			errand.OnTick(0.1f);
			EXPECT_EQ(memory.Targets.RecommendedDrill.Value().Get(), &running) << bot->m_Name;
		}
	}

	HumanMemory& memory = MemoryOf(*FirstHeister());
	static_cast<ResourceInstance<bool>&>(memory.HumanResources->IsNearSafe).SetValue(true);
	for (const auto& drill : drills)
	{
		FirstHeister()->m_AICharacterSceneObject->SetPosition(drill->Holder().Position());
		memory.Targets.RecommendedDrill.SetValue(drill);
		static_cast<ResourceInstance<bool>&>(memory.HumanResources->IsAfterGuardingSafe).SetValue(false);
		DesireGuardSafe guard(60, 65, memory);
		guard.OnTick(0.1f);
		EXPECT_EQ(guard.GetDesireAmount() > 0, drill == &running);
		DesireDrillSafe work(590, 595, memory);
		work.OnTick(0.1f);
		EXPECT_EQ(work.GetDesireAmount(), 0);
	}
}

TEST_F(BotsTest, BotLeavesAnOpenSafeForAHiddenEnemy)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	BrainManager_Component::Instance()->StopBrainTicking();
	HumanMemory& memory = MemoryOf(*FirstHeister());
	Drill& drill = *Mode().ChosenDrills().front();
	FirstHeister()->m_AICharacterSceneObject->SetPosition(drill.Holder().Position() - drill.Holder().Forward() * 1.2f);
	memory.Targets.RecommendedDrill.SetValue(drill);
	for (const auto state : {Drill::DrillState::Drilling, Drill::DrillState::Finished})
	{
		drill.SetState(state);
		DesireMoveToTarget desire(20, 25, memory);
		desire.OnTick(0.1f);
		EXPECT_EQ(desire.GetDesireAmount() > 0, state == Drill::DrillState::Finished);
	}
}

TEST_F(BotsTest, BotReturnsToItsSafeWhenItNeedsADrillMore)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.2);
	BrainManager_Component::Instance()->StopBrainTicking();
	HumanMemory& memory = MemoryOf(*FirstHeister());
	DesireMoveToSafe errand(55, memory);
	errand.OnTick(0.1f);
	const Drill* const first = memory.Targets.RecommendedDrill.Value().Get();
	for (const auto& drill : Mode().ChosenDrills())
	{
		if (drill != first)
		{
			drill->SetState(Drill::DrillState::Drilling);
			memory.Targets.RecommendedDrill.SetValue(drill); // as DesireMoveToNearSafe does
		}
	}
	errand.OnTick(0.1f);
	EXPECT_EQ(memory.Targets.RecommendedDrill.Value().Get(), first) << "it is the only safe that isn't being drilled";
}

TEST_F(BotsTest, BotReloadsAsLongAsItsGunTakes)
{
	// The animation takes nearly twice as long as the gun's reload time. Not a shotgun, because bots load those in two
	// seconds.
	constexpr auto GUN = WeaponDefs::WeaponID::M16;
	ClientInventory::GunOfAll = GUN;
	StartDuel();
	const bool hasBegun = RunUntil(State::RoundOne);
	ClientInventory::GunOfAll.reset();
	ASSERT_TRUE(hasBegun);
	const engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	const auto& weapons = *body.GetComponentInChildren<AssetLoaders::Weapon3PVManipulatorWithLoader>(true);
	ASSERT_TRUE(RunFramesUntil([&] { return weapons.WeaponToUse() == GUN; }, 5.0, 1e6));
	BrainManager_Component::Instance()->StopBrainTicking();
	const auto& data = *body.GetComponent<HumanData>();
	const float expected = NetStateUtils::GetReloadTime(GUN, data.CurrentCharacter(), data.CurrentCharacterLevel());
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	float heard = 0.0f;
	const engine::Callback<void(const engine::SoundEvent&)> note = [&](const engine::SoundEvent& inEvent) {
		heard = inEvent.IsBeginning() && inEvent.Clip.Name() == "M16_reload" ? inEvent.Left : heard;
	};
	engine::AudioOutput::OnPlayback.Add(note);

	HumanResources& resources = *MemoryOf(*FirstHeister()).HumanResources;
	const auto isReloading = [&] { return resources.IsReloading.GetValue(); };
	const BehaviorNode wish;
	resources.Reload.TryToSetResourceTo(true, &wish);
	ASSERT_TRUE(RunFramesUntil(isReloading, 2.0, 1e6));
	const double begin = engine::Time::Now();
	Run(0.5);
	resources.Reload.TryToSetResourceTo(false, &wish);
	ASSERT_TRUE(RunFramesUntil([&] { return !isReloading(); }, 10.0, 1e6));
	EXPECT_NEAR(engine::Time::Now() - begin, expected, 0.25);
	EXPECT_NEAR(heard, expected, 0.01f) << "its sound is as long";
	engine::AudioOutput::OnPlayback.Remove(note);
	engine::AudioOutput::SetDevice(nullptr);
}

TEST_F(BotsTest, BotFiresOnWhenItsBehaviourOrGunChanges)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	BrainManager_Component::Instance()->StopBrainTicking();
	const engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	HumanResources& resources = *MemoryOf(*FirstHeister()).HumanResources;
	static_cast<ResourceInstance<Vector3>&>(resources.MovePosition).SetValue(body.Position());
	Run(2.0); // the bots put on their masks
	engine::SceneObject& target = *Client("Olga").m_PlayerSceneObject;
	target.SetPosition(body.Position() + body.Forward() * 2.0f);
	static_cast<ResourceInstance<engine::Ref<engine::SceneObject>>&>(resources.LookTransform)
	    .SetValue(target.GetComponentInChildren<BaseBrain_Component>()->GetBrain()->Memory().GetShootAtTransform());
	auto& status = *target.GetComponent<HumanStatus>();
	status.ResetHP(1e6f);
	const auto hits = [&] {
		Run(0.4); // the last shots of the time before
		return RunFramesUntil([&, health = status.ActualHP()] { return status.ActualHP() < health; }, 1.0, 1e6);
	};
	auto& isShooting = static_cast<ResourceInstance<bool>&>(resources.AttackShoot);
	isShooting.SetValue(true);
	ASSERT_TRUE(hits());
	// One behaviour ends, and the next one goes on shooting.
	isShooting.SetValue(false);
	isShooting.SetValue(true);
	EXPECT_TRUE(hits());

	auto& weapons = *body.GetComponentInChildren<AssetLoaders::Weapon3PVManipulatorWithLoader>(true);
	weapons.m_SpecialWeaponToUse = WeaponDefs::WeaponID::Bulldozer;
	weapons.ForceLoadSpecialWeapons();
	Run(1.0);
	ASSERT_TRUE(weapons.SwitchToSpecialWeapon());
	EXPECT_TRUE(hits());
}

TEST_F(BotsTest, BotsNeitherThrowNorUseAbilitiesAfterTheRound)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.5);
	BrainManager_Component::Instance()->StopBrainTicking();
	const HumanMemory& enemy = MemoryOf(*FirstHeister());
	const auto countWilling = [&] {
		int willing = 0;
		for (const BotHolder* bot : Bots())
		{
			HumanMemory& memory = MemoryOf(*bot);
			memory.RefreshAbilityWrapperIfMissing();
			AbilityWrapper& ability = *memory.HumanResources->Ability.GetValue();
			ability.Ability()->m_RechargeTimerStart = -1000.0;
			DesireUseAbility desire(ability.Type(), 10, memory);
			desire.OnTick(0.1f);
			willing += desire.GetDesireAmount() > 0 ? 1 : 0;
		}
		return willing;
	};
	const auto throws = [&](const BotHolder& inBot) {
		MemoryOf(inBot).Targets.RecommendedTarget = *enemy.HumanBrain;
		const auto countFlying = [] { return engine::FindComponents<Bullet>().size(); };
		const std::size_t before = countFlying();
		inBot.m_AICharacterSceneObject->GetComponentInChildren<ObjectThrower3PV>(true)->Launch();
		return countFlying() > before;
	};
	std::vector<const BotHolder*> police;
	std::ranges::copy_if(Bots(), std::back_inserter(police),
	                     [](const BotHolder* inBot) { return inBot->m_Side == Side::SideBlue; });
	EXPECT_GT(countWilling(), 0);
	EXPECT_TRUE(throws(*police[0]));
	Mode().SetSecondsLeft(1);
	ASSERT_TRUE(RunUntil(State::Stats));
	EXPECT_EQ(countWilling(), 0);
	EXPECT_FALSE(throws(*police[1]));
}

TEST_F(BotsTest, BotStopsToLayAMine)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(2.0); // the bots run to the safes
	engine::SceneObject& body = *FirstHeister()->m_AICharacterSceneObject;
	auto& mines = engine::SceneObject::Create("Mines", &body).AddComponent<AIAbilityTripMine>();
	mines.SetupAbility(AbilityType::TripMine);
	HumanMemory& memory = MemoryOf(*FirstHeister());
	memory.HumanResources->Ability.SetValue(std::make_shared<AbilityWrapper>(mines));
	const Vector3 place = body.Position();
	BehaviorUseAbility(memory).OnTick(0.1f);
	Run(0.8);
	EXPECT_LT(engine::Distance(body.Position(), place), 2.0f);
}
