// Behaviour tree nodes that the game's own trees don't use, or rarely let win, run by bots.

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/nodes/abilities/AbilityHint.h"
#include "game/ai/nodes/abilities/AbilityNodes.h"
#include "game/ai/nodes/combat/ShootInCoverNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/ReactionNodes.h"
#include "game/ai/nodes/reactions/ThrowGrenadeNodes.h"
#include "game/ai/nodes/reactions/TripMineNodes.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/ai/perception/NearMisses.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/Physics.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/heist/Drill.h"
#include "game/match/tutorial/TutorialAIManager.h"
#include "game/weapons/bots/AIAbilities.h"
#include "game/weapons/bots/AIAbilityProjectile.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"
#include "tests/game/ai/Arena.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>

#include <cmath>

using engine::Vector3;
using Weapons = Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;

namespace
{

class OwnBrainTest : public ArenaTest
{
protected:
	void SetUp() override {} // each test opens the arena with its own brain

	// Opens the arena with this behaviour tree in place of the bots' own.
	void Begin(const std::string& inBrain)
	{
		AddTestData();
		ReplaceData("Brains/Soldier.xml", inBrain);
		Open();
	}
	void PutBot()
	{
		m_Bot = engine::Template::Load("Characters/Scripted_VictorHale").Instantiate(Vector3(0.0f, 0.1f, 0.0f), {});
		m_Bot->SetActive(true);
		Run(0.5);
		BrainManager_Component::Instance()->StartBrainTicking();
	}
	void PutIdleBot()
	{
		Begin(R"(<Behavior Type="Selector">
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
		</Behavior>)");
		PutBot();
	}
	static engine::SceneObject& PutMine(const engine::SceneObject& inOwner, const Vector3& inPosition, float inRange)
	{
		engine::SceneObject& object = *engine::Template::Load("Entities/Tripmine").Instantiate(inPosition, {});
		auto& mine = *object.GetComponent<TripMineProjectile>();
		mine.SetOwner(&MindOf(inOwner), MultiplayerDefs::Side::SideRed);
		mine.SetFeatures(0.0f, inRange, 20.0f);
		mine.SetAutoExplodeAfter(600.0f);
		return object;
	}
	static engine::SceneObject& PutEnemy(const Vector3& inPosition)
	{
		engine::SceneObject& enemy = Put("Visitor", inPosition);
		enemy.SetLayer(14); // layer of characters; the default one blocks sight and knives
		TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(enemy), TeamAIDefs::Side::Team2);
		return enemy;
	}
	static engine::SceneObject& PutWall(const Vector3& inPosition, const Vector3& inSize)
	{
		engine::SceneObject& wall = engine::SceneObject::Create("Wall");
		wall.SetPosition(inPosition);
		wall.AddComponent<engine::BoxCollider>().SetSize(inSize);
		return wall;
	}

	engine::Ref<engine::SceneObject> m_Bot;
};

} // namespace

TEST_F(OwnBrainTest, BotShootsAtTheWindowInFrontOfItUntilItBreaks)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="ShootOnWindows" ParameterDesireValue="20" ParameterDesireValueWhileShooting="25"><Behavior Type="ShootOnWindows"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	const engine::Template glass = engine::Template::Load("Level/Pane");
	const engine::SceneObject& pane = *glass.Instantiate(Vector3(0.0f, 1.4f, 2.2f), {});
	glass.Instantiate(Vector3(0.0f, 1.4f, -2.2f), {});
	PutBot();
	const HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const auto shoots = [&] { return resources.AttackShoot.GetValue(); };
	EXPECT_TRUE(RunUntil(shoots, 20.0));
	EXPECT_GT(resources.LookDirection.GetValue().Z, 0.9f) << "not at the enemy behind";
	pane.GetComponent<ObjectStatus>()->SetHPDoDamage(-1.0f);
	EXPECT_TRUE(RunUntil([&] { return !shoots(); }, 20.0)) << "the window is broken";
}

TEST_F(OwnBrainTest, TutorialBotApproachesThePlayerWithinItsArea)
{
	GameDefs::GameMode::SetIsTutorial(true);
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="IsSelectedGivenTutorialScene" ParameterDesireValue="90" ParameterScene="2"><Behavior Type="StopMovementInTutorial"/></Desire>
		<Desire Type="GoBackInTutorial" ParameterDesireValue="50" ParameterDesireValueWhileMoving="51"><Behavior Type="GoBackInTutorial"/></Desire>
		<Desire Type="MoveToTargetInTutorial" ParameterDesireValue="20" ParameterDesireWhileMoving="21"><Behavior Type="MoveToTargetInTutorial"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Parallel">
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="ReturnToTutorialOrigin"/></Desire>
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="LookAtEnemy"/></Desire>
		</Behavior></Desire>
	</Behavior>)");
	const Vector3 pivot(0.0f, 0.0f, -2.0f);
	Put("Stage", pivot).GetComponent<TutorialAIManagerList>()->SetActiveManager(0);
	PutBot();
	engine::SceneObject& learner = Put("Visitor", {0.0f, 0.1f, 20.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(learner), TeamAIDefs::Side::Team2);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const auto isFromPivot = [&](float inLeast, float inMost) {
		const float distance = engine::Distance(m_Bot->Position(), pivot);
		return distance > inLeast && distance < inMost;
	};
	const auto comes = [&] {
		memory.Targets.RecommendedTarget = MindOf(learner); // needs no line of sight
		return isFromPivot(5.0f, 6.5f);
	};
	EXPECT_TRUE(RunUntil(comes, 30.0));
	Run(5.0);
	EXPECT_TRUE(isFromPivot(5.0f, 6.5f)) << m_Bot->Position().Z;

	learner.SetActive(false);
	memory.Targets.RecommendedTarget = nullptr;
	EXPECT_TRUE(RunUntil([&] { return isFromPivot(0.0f, 1.0f); }, 30.0)) << m_Bot->Position().Z;
}

TEST_F(OwnBrainTest, TutorialBotTakesNoCoverOutsideItsArea)
{
	GameDefs::GameMode::SetIsTutorial(true);
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="MoveToCoverInTutorial" ParameterDesireValue="30"><Behavior Type="MoveToCover"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	engine::SceneObject& stage = Put("Stage", {6.0f, 0.0f, 8.0f});
	stage.GetComponent<TutorialAIManagerList>()->SetActiveManager(0);
	PutBot();
	m_Bot->SetPosition({-5.0f, 0.1f, 5.0f}); // at the other wall
	engine::SceneObject& learner = Put("Visitor", {-4.0f, 0.1f, 17.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(learner), TeamAIDefs::Side::Team2);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const auto isInCover = [&] {
		memory.Targets.RecommendedTarget = MindOf(learner);
		return memory.HumanResources->IsInCover.GetValue();
	};
	EXPECT_FALSE(RunUntil(isInCover, 15.0));
	stage.SetPosition({-6.0f, 0.0f, 8.0f});
	EXPECT_TRUE(RunUntil(isInCover, 30.0)) << m_Bot->Position().X;
}

TEST_F(OwnBrainTest, BotDoesNotRunBackToACoverChosenElsewhere)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="HitReaction" ParameterDesireValueBase="700" ParameterDesireValueWhileReaction="700"><Behavior Type="HitReaction"/></Desire>
		<Desire Type="MoveToCover" ParameterDesireValue="30"><Behavior Type="MoveToCover"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({-4.0f, 0.1f, 17.0f});
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	auto& isHeldUp = static_cast<ResourceReadOnlyInstance<bool>&>(memory.HumanResources->IsTakingHits);
	const auto goesToCover = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		return memory.Targets.RecommendedCover.Value().Get() != nullptr;
	};
	isHeldUp.SetValue(true);
	m_Bot->SetPosition({-5.0f, 0.1f, 3.0f});
	ASSERT_FALSE(RunUntil(goesToCover, 3.0)) << "it only chooses one";
	m_Bot->SetPosition({-5.0f, 0.1f, -25.0f});
	isHeldUp.SetValue(false);
	EXPECT_FALSE(RunUntil(goesToCover, 2.0));
	m_Bot->SetPosition({-5.0f, 0.1f, 3.0f});
	EXPECT_TRUE(RunUntil(goesToCover, 2.0));
}

TEST_F(OwnBrainTest, BotHoldsItsFireInRookieGames)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="IsInRookieMode" ParameterDesireValue="50"><Behavior Type="SentryGunIdle"/></Desire>
		<Desire Type="SoldierAttackShoot" ParameterDesireValueBase="20" ParameterDesireValueWhileAttacking="25"><Behavior Type="SoldierAttackShoot"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 8.0f});
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const HumanResources& resources = *memory.HumanResources;
	const auto shoots = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		return resources.AttackShoot.GetValue();
	};
	EXPECT_TRUE(RunUntil(shoots, 20.0));
	GameDefs::GameMode::SetIsRookieGame(true);
	EXPECT_TRUE(RunUntil([&] { return !shoots(); }, 2.0));
	EXPECT_FALSE(RunUntil(shoots, 10.0));
	EXPECT_EQ(resources.LookTransform.GetValue().Get(), nullptr);
}

TEST_F(OwnBrainTest, BotStandsStillDuringAHitReaction)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="HitReaction" ParameterDesireValueBase="700" ParameterDesireValueWhileReaction="700"><Behavior Type="HitReaction"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const BehaviorNode errand;
	const Vector3 goal(0.0f, 0.0f, -25.0f);
	resources.MovePosition.TryToSetResourceTo(goal, &errand);
	EXPECT_TRUE(RunUntil([&] { return m_Bot->Position().Z < -2.0f; }, 10.0));
	static_cast<ResourceReadOnlyInstance<bool>&>(resources.IsTakingHits).SetValue(true); // as the body does
	EXPECT_TRUE(RunUntil([&] { return !(resources.MovePosition.GetValue() == goal); }, 2.0));
	Run(1.0);
	const Vector3 place = m_Bot->Position();
	Run(1.0);
	EXPECT_LT(engine::Distance(m_Bot->Position(), place), 0.1f);
}

TEST_F(OwnBrainTest, BotsSentToTheSamePointStandSideBySide)
{
	PutIdleBot();
	const engine::Ref<engine::SceneObject> first = m_Bot;
	PutBot();
	for (engine::SceneObject* const bot : {first.Get(), m_Bot.Get()})
	{
		bot->SetLayer(Physics::Friend); // as in a match, where teammates don't collide
	}
	const Vector3 goal(0.0f, 0.0f, -8.0f);
	const BehaviorNode errand;
	const auto send = [&](const engine::SceneObject& inBot, const Vector3& inGoal) {
		MindOf(inBot).HumanMemory().HumanResources->MovePosition.TryToSetResourceTo(inGoal, &errand);
	};
	const auto isThere = [&] { return engine::Distance(m_Bot->Position(), goal) < 0.3f; };
	send(*first, goal);
	send(*m_Bot, goal);
	Run(8.0);
	const Vector3 place = m_Bot->Position();
	EXPECT_GT(engine::Distance(first->Position(), place), 0.45f);
	EXPECT_LT(engine::Distance(place, goal), 1.0f);
	Run(1.0);
	EXPECT_LT(engine::Distance(m_Bot->Position(), place), 0.05f) << "it stays there";
	m_Bot->SetPosition({0.0f, 0.1f, 8.0f}); // as after a respawn
	send(*m_Bot, {0.0f, 0.0f, -8.3f});
	EXPECT_TRUE(RunUntil([&] { return engine::Distance(m_Bot->Position(), goal) < 1.0f; }, 8.0)) << "it comes back";
	send(*first, {0.0f, 0.0f, 4.0f});
	EXPECT_TRUE(RunUntil(isThere, 3.0)) << "the teammate has left";
}

// A player may come to the drill when the bot leaves, in the moment between its new target and the path to it.
TEST_F(OwnBrainTest, BotSetsOffFromInsideATeammate)
{
	PutIdleBot();
	const engine::Ref<engine::SceneObject> first = m_Bot;
	first->SetPosition({4.0f, 0.1f, 0.0f});
	PutBot();
	first->SetLayer(Physics::Friend);
	m_Bot->SetLayer(Physics::Friend);
	const BehaviorNode errand;
	const auto send = [&](const Vector3& inGoal) {
		MindOf(*m_Bot).HumanMemory().HumanResources->MovePosition.TryToSetResourceTo(inGoal, &errand);
	};
	send({0.0f, 0.0f, -0.1f});
	Run(0.1);
	const Vector3 goal(0.0f, 0.0f, -8.0f);
	first->SetPosition(m_Bot->Position());
	send(goal);
	EXPECT_TRUE(RunUntil([&] { return engine::Distance(m_Bot->Position(), goal) < 0.5f; }, 6.0));
}

TEST_F(OwnBrainTest, BotsThatRunTheSameWayDoNotStayInsideEachOther)
{
	PutIdleBot();
	const engine::Ref<engine::SceneObject> first = m_Bot;
	PutBot();
	const BehaviorNode errand;
	for (engine::SceneObject* const bot : {first.Get(), m_Bot.Get()})
	{
		bot->SetLayer(Physics::Friend);
		bot->SetPosition({0.0f, 0.1f, 0.0f});
		MindOf(*bot).HumanMemory().HumanResources->MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, -25.0f),
		                                                                           &errand);
	}
	ASSERT_TRUE(RunUntil([&] { return first->Position().Z < -2.0f; }, 5.0));
	EXPECT_GT(engine::Distance(first->Position(), m_Bot->Position()), 0.4f);
}

TEST_F(OwnBrainTest, BlindedBotTurnsAwayFromItsTarget)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="FlashReaction" ParameterDesireValueBase="600" ParameterDesireValueWhileReacting="600"><Behavior Type="FlashReaction"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="SoldierAttackShoot"/></Desire>
	</Behavior>)");
	PutBot();
	PutEnemy({0.0f, 0.1f, 10.0f});
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	ASSERT_TRUE(RunUntil([&] { return resources.AttackShoot.GetValue(); }, 5.0));
	resources.FlashPosition.SetValue({0.0f, 0.1f, 3.0f});
	resources.FlashHitTimestamp.SetValue(engine::Time::Now());
	resources.FlashHitDuration.SetValue(4.0);
	EXPECT_TRUE(RunUntil([&] { return m_Bot->Forward().Z < -0.9f; }, 3.0)) << m_Bot->Forward().Z;
}

TEST_F(OwnBrainTest, BotDropsAmmoSomeTimeAfterRecharging)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="UseAmmoDropAbility" ParameterDesireValue="84"><Behavior Type="UseAbilityBase"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& pouch = engine::SceneObject::Create("Pouch");
	pouch.SetParent(m_Bot.Get());
	auto& ammunition = pouch.AddComponent<AIAbilityAmmoDrop>();
	ammunition.SetupAbility(AbilityType::AmmoDrop);
	const auto isUsed = [&] { return ammunition.m_DurationTimerStart >= 0.0; };
	EXPECT_TRUE(RunUntil(isUsed, 60.0 + ammunition.m_RechargeTime));
}

TEST_F(OwnBrainTest, BotLeavesItsOwnMineWhenAnEnemyComes)
{
	GameDefs::GameMode::SetIsTutorial(true); // for a node that walks to the mine
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="LeaveTripMine" ParameterDesireValue="50"><Behavior Type="LeaveTripMine"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="ReturnToTutorialOrigin"/></Desire>
	</Behavior>)");
	Put("Stage", {0.5f, 0.0f, 0.5f}).GetComponent<TutorialAIManagerList>()->SetActiveManager(0);
	PutBot();
	constexpr float RANGE = 4.0f;
	const engine::SceneObject& object = PutMine(*m_Bot, {0.5f, 0.0f, 0.5f}, RANGE);
	const auto isAway = [&] { return engine::Distance(m_Bot->Position(), object.Position()) > RANGE; };
	EXPECT_FALSE(RunUntil(isAway, 3.0)) << "no enemy is there to trigger it";
	engine::SceneObject& enemy = Put("Visitor", {0.0f, 0.1f, 12.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(enemy), TeamAIDefs::Side::Team2);
	EXPECT_TRUE(RunUntil(isAway, 10.0)) << engine::Distance(m_Bot->Position(), object.Position());
	EXPECT_GT(engine::Distance(m_Bot->Position(), enemy.Position()), 12.0f) << "not past the enemy";
	const auto isBack = [&] { return engine::Distance(m_Bot->Position(), object.Position()) < 2.0f; };
	EXPECT_TRUE(RunUntil(isBack, 20.0)) << "the enemy never came, and the task leads past the mine";
}

TEST_F(OwnBrainTest, BotReloadsALowMagazineOnceNoEnemySeesIt)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="Reload" ParameterDesireValueBase="70" ParameterDesireValueWhileReloading="75"><Behavior Type="Reload"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 10.0f});
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	static_cast<ResourceReadOnlyInstance<bool>&>(resources.IsMagazineLow).SetValue(true); // as the body does
	const auto reloads = [&] { return resources.Reload.GetValue(); };
	EXPECT_FALSE(RunUntil(reloads, 3.0)) << "while an enemy sees the bot";
	enemy.GetComponent<ObjectStatus>()->SetHPDoDamage(-1.0f);
	EXPECT_TRUE(RunUntil(reloads, 3.0)) << "the enemy is dead";
}

TEST_F(OwnBrainTest, BotShotAtItsDrillLeavesItAndFights)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="Battle" ParameterDesireValue="10"><Behavior Type="Empty"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = Put("Visitor", {0.0f, 0.1f, 8.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(enemy), TeamAIDefs::Side::Team2);
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const BehaviorNode work;
	resources.IsDrilling.TryToSetResourceTo(true, &work);
	const auto fights = [&] { return resources.NextMoveToSafeTimeStamp.GetValue() > 0.0; };
	EXPECT_FALSE(RunUntil(fights, 2.0)) << "an enemy at 8 m doesn't interrupt the drilling";
	const HitInfo hit(&MindOf(enemy), &enemy, m_Bot->Position(), Vector3::Forward(), -Vector3::Forward(),
	                  WeaponDefs::WeaponID::M16);
	m_Bot->GetComponent<ObjectStatus>()->DoDamage(1.0f, DestructionDefs::DamageType::ShotSmall, &hit);
	EXPECT_TRUE(RunUntil(fights, 1.0));
}

TEST_F(OwnBrainTest, BotShotAtItsDrillStaysOnlyIfTheWorkIsNearlyDone)
{
	PutIdleBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 8.0f});
	const engine::SceneObject& safe =
	    *engine::Template::Load("Heist/StandardSafe").Instantiate(Vector3(20.0f, 0.0f, 0.0f), {});
	Drill& drill = *safe.GetComponentInChildren<Drill>();
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	memory.Targets.RecommendedDrill.SetValue(drill);
	const BehaviorNode work;
	memory.HumanResources->IsDrilling.TryToSetResourceTo(true, &work);
	const HitInfo hit(&MindOf(enemy), &enemy, m_Bot->Position(), Vector3::Forward(), -Vector3::Forward(),
	                  WeaponDefs::WeaponID::M16);
	DesireBattle battle(10, memory);
	const auto leavesAfter = [&](float inSeconds) {
		m_Bot->GetComponent<ObjectStatus>()->DoDamage(1.0f, DestructionDefs::DamageType::ShotSmall, &hit);
		memory.Targets.RecommendedTarget = MindOf(enemy);
		drill.SetTargetProgressTime(inSeconds);
		battle.OnTick(0.1f);
		return battle.GetDesireAmount() > 0;
	};
	const std::pair<Drill::DrillState, float> works[] = {{Drill::DrillState::Waiting, drill.m_TimeToPlaceDrill},
	                                                     {Drill::DrillState::Jammed, drill.m_TimeToUnjamDrill}};
	for (const auto& [before, seconds] : works)
	{
		drill.SetState(before);
		drill.SetState(Drill::DrillState::Placing);
		EXPECT_TRUE(leavesAfter(seconds - 1.2f)) << seconds;
		EXPECT_FALSE(leavesAfter(seconds - 0.8f)) << seconds;
	}
}

TEST_F(OwnBrainTest, NearMissAlertsOnlyCloseBotsWithoutAWallBetween)
{
	PutIdleBot();
	engine::SceneObject& enemy = Put("Visitor", {0.0f, 0.1f, 12.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(enemy), TeamAIDefs::Side::Team2);
	const HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const auto isAlarmedAt = [&](float inX) {
		NearMisses::Alert(MindOf(enemy), {{inX, 1.4f, 12.0f}, -Vector3::Forward()}, 20.0f);
		return AIUtils::IsUnderFire(resources);
	};
	EXPECT_FALSE(isAlarmedAt(3.0f));
	PutWall({0.6f, 1.0f, 0.0f}, {0.1f, 4.0f, 4.0f});
	Run(0.1);
	EXPECT_FALSE(isAlarmedAt(1.0f));
	EXPECT_TRUE(isAlarmedAt(-1.0f));
}

TEST_F(OwnBrainTest, BotDoesNotFireAtAWallInFrontOfAnEnemy)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="SoldierAttackShoot"/></Desire>
	</Behavior>)");
	engine::SceneObject& wall = PutWall({0.0f, 1.0f, 0.8f}, {4.0f, 4.0f, 0.1f});
	PutBot();
	PutEnemy({0.0f, 0.1f, 1.6f});
	const HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const auto fires = [&] { return resources.AttackShoot.GetValue(); };
	EXPECT_FALSE(RunUntil(fires, 3.0));
	wall.Destroy();
	EXPECT_TRUE(RunUntil(fires, 3.0));
}

TEST_F(OwnBrainTest, BotDoesNotFireAtAVanDoorInFrontOfAnEnemy)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="SoldierAttackShoot"/></Desire>
	</Behavior>)");
	engine::SceneObject& van = *engine::Template::Load("Entities/car_van_player").Instantiate({1.39f, 0.0f, 9.0f}, {});
	PutBot();
	PutEnemy({0.0f, 0.1f, 7.2f});
	const HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const auto fires = [&] { return resources.AttackShoot.GetValue(); };
	EXPECT_FALSE(RunUntil(fires, 3.0));
	van.SetPosition({1.39f, 0.0f, 12.0f});
	EXPECT_TRUE(RunUntil(fires, 3.0)) << "the enemy is in front of the door now";
}

TEST_F(OwnBrainTest, BotReloadingOnItsWayToCoverFacesTheEnemy)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Reload"/></Desire>
	</Behavior>)");
	PutBot();
	PutEnemy({0.0f, 0.1f, -8.0f});
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const BehaviorNode legs;
	resources.IsMovingToCover.TryToSetResourceTo(true, &legs);
	EXPECT_TRUE(RunUntil([&] { return m_Bot->Forward().Z < -0.9f; }, 3.0)) << m_Bot->Forward().Z;
}

TEST_F(OwnBrainTest, GuardDoesNotStareAtANearbyWall)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="GuardSafe"/></Desire>
	</Behavior>)");
	PutWall({0.0f, 1.0f, 1.0f}, {20.0f, 4.0f, 0.2f});
	PutBot();
	Run(1.5); // the bot turns round
	EXPECT_FALSE(RunUntil([&] { return m_Bot->Forward().Z > 0.5f; }, 10.0));
}

TEST_F(OwnBrainTest, BotNeedsAReactionTimeBeforeFiring)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="SoldierAttackShoot" ParameterDesireValueBase="20" ParameterDesireValueWhileAttacking="42"><Behavior Type="SoldierAttackShoot"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 10.0f});
	const HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	double seen = -1.0; // first sight of the enemy; -1 before
	const auto fires = [&] {
		MindOf(*m_Bot).HumanMemory().Targets.RecommendedTarget = MindOf(enemy);
		seen = seen < 0.0 ? resources.EnemySeenTimeStamp.GetValue() : seen;
		return resources.AttackShoot.GetValue();
	};
	ASSERT_TRUE(RunUntil(fires, 5.0));
	EXPECT_GE(engine::Time::Now() - seen, 0.1);
}

TEST_F(OwnBrainTest, BotDoesNotShootWhileItVaults)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="SoldierAttackShoot" ParameterDesireValueBase="20" ParameterDesireValueWhileAttacking="42"><Behavior Type="SoldierAttackShoot"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 8.0f});
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const auto fires = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		return memory.HumanResources->AttackShoot.GetValue();
	};
	ASSERT_TRUE(RunUntil(fires, 5.0));
	memory.Script.IsBarAnimationRunning = true;
	EXPECT_TRUE(RunUntil([&] { return !fires(); }, 0.5));
	EXPECT_FALSE(RunUntil(fires, 1.5));
}

TEST_F(OwnBrainTest, BotInCoverShootsAtAnEnemyBesideTheCover)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="SoldierAttackShootInCover" ParameterDesireValueBase="40" ParameterDesireValueWhileAttacking="45"><Behavior Type="SoldierAttackShootInCover"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 8.0f});
	engine::SceneObject& place = engine::SceneObject::Create("Cover");
	place.SetPose(m_Bot->Position(), engine::Quaternion::LookRotation({1.0f, 0.0f, 0.0f}));
	auto& cover = place.AddComponent<GroundCover>();
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const BehaviorNode arrival;
	const auto fires = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		memory.Targets.RecommendedCover.SetValue(cover);
		CoverData rating{
		    .m_ShootFlags = CoverDefs::StandingPose_Shoot_Right, .m_Brain = MindOf(enemy), .m_Cover = cover};
		memory.Targets.RecommendedCoverData = std::make_shared<std::vector<CoverData>>(1, rating);
		memory.HumanResources->IsInCover.TryToSetResourceTo(true, &arrival);
		return memory.HumanResources->AttackShoot.GetValue();
	};
	EXPECT_TRUE(RunUntil(fires, 5.0));
}

TEST_F(OwnBrainTest, BotDoesNotWaitInACoverWithoutALineOfFire)
{
	PutIdleBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 8.0f});
	PutWall({0.0f, 2.0f, 2.0f}, {0.4f, 4.0f, 0.1f});
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const BehaviorNode arrival;
	const auto wantsToShoot = [&](const Vector3& inCoverForward) {
		engine::SceneObject& place = engine::SceneObject::Create("Cover");
		place.SetPose(m_Bot->Position(), engine::Quaternion::LookRotation(inCoverForward));
		auto& cover = place.AddComponent<GroundCover>();
		memory.Targets.RecommendedTarget = MindOf(enemy);
		memory.Targets.RecommendedCover.SetValue(cover);
		const CoverData rating{
		    .m_ShootFlags = CoverDefs::StandingPose_Shoot_Right, .m_Brain = MindOf(enemy), .m_Cover = cover};
		memory.Targets.RecommendedCoverData = std::make_shared<std::vector<CoverData>>(1, rating);
		memory.HumanResources->IsInCover.TryToSetResourceTo(true, &arrival);
		static_cast<ResourceReadOnlyInstance<bool>&>(memory.HumanResources->CanAttack).SetValue(true);
		DesireSoldierAttackShootInCover desire(40, 45, memory);
		desire.OnTick(0.1f);
		return desire.GetDesireAmount() > 0;
	};
	EXPECT_TRUE(wantsToShoot(Vector3::Forward())) << "it leans out";
	EXPECT_FALSE(wantsToShoot(Vector3(0.8f, 0.0f, 0.6f))) << "it would stand upright behind the wall";
}

TEST_F(OwnBrainTest, BotDoesNotShootWhileItHealsItself)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="UseMedishotAbilityRandomly" ParameterDesireValue="89"><Behavior Type="UseAbilityBase"/></Desire>
		<Desire Type="SoldierAttackShoot" ParameterDesireValueBase="20" ParameterDesireValueWhileAttacking="42"><Behavior Type="SoldierAttackShoot"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	PutBot();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 8.0f});
	engine::SceneObject& pouch = engine::SceneObject::Create("Pouch");
	pouch.SetParent(m_Bot.Get());
	pouch.AddComponent<AIAbilityMediShot>().SetupAbility(AbilityType::HealSelf);
	auto& status = *m_Bot->GetComponent<ObjectStatus>();
	status.SetActualHP(status.MaximumHP() - 1.0f);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const auto& weapons = *m_Bot->GetComponentInChildren<Weapons>(true);
	const auto heals = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		return weapons.WeaponToUse() == WeaponDefs::WeaponID::MediShot;
	};
	ASSERT_TRUE(RunUntil(heals, 60.0));
	ASSERT_TRUE(RunUntil([&] { return !heals() || memory.HumanResources->AttackShoot.GetValue(); }, 5.0));
	EXPECT_FALSE(heals());
}

TEST_F(OwnBrainTest, BotNeedsTimeForTheShellsOfAShotgun)
{
	PutIdleBot();
	auto& weapons = *m_Bot->GetComponentInChildren<Weapons>(true);
	weapons.UseWeapon(WeaponDefs::WeaponID::SPAS12);
	m_Bot->SetActive(false);
	m_Bot->SetActive(true);
	weapons.TakeMainWeapon();
	Run(0.5);
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const auto isReloading = [&] { return resources.IsReloading.GetValue(); };
	const BehaviorNode wish;
	resources.Reload.TryToSetResourceTo(true, &wish);
	ASSERT_TRUE(RunUntil(isReloading, 2.0));
	Run(0.5);
	resources.Reload.TryToSetResourceTo(false, &wish); // as its brain does
	EXPECT_FALSE(RunUntil([&] { return !isReloading(); }, 1.2));
	EXPECT_TRUE(RunUntil([&] { return !isReloading(); }, 1.0));
}

TEST_F(OwnBrainTest, FightAndTargetChangeOnlyBeyondAThreshold)
{
	PutIdleBot();
	engine::SceneObject* const enemies[] = {&Put("Visitor", {0.0f, 0.1f, 9.0f}), &Put("Visitor", {0.0f, 0.1f, -20.0f})};
	for (const engine::SceneObject* enemy : enemies)
	{
		TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(*enemy), TeamAIDefs::Side::Team2);
	}
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	DesireBattle battle(10, memory);
	const struct
	{
		float Distances[2];
		int Target;
		bool Fights;
	} moments[] = {
	    {{9.0f, 20.0f}, 0, true},   {{12.0f, 11.0f}, 0, true}, // not enough reason to switch targets
	    {{12.0f, 5.0f}, 1, true},                              // but this is
	    {{20.0f, 15.0f}, 1, false}, {{20.0f, 12.0f}, 1, false},
	};
	for (const auto& moment : moments)
	{
		enemies[0]->SetPosition({0.0f, 0.1f, moment.Distances[0]});
		enemies[1]->SetPosition({0.0f, 0.1f, -moment.Distances[1]});
		Run(1.0);
		EXPECT_EQ(memory.Targets.RecommendedTarget.Get(), &MindOf(*enemies[moment.Target])) << moment.Distances[1];
		battle.OnTick(0.1f);
		EXPECT_EQ(battle.GetDesireAmount() > 0, moment.Fights) << moment.Distances[1];
		moment.Fights ? battle.OnDesireWin() : battle.OnDesireLost();
	}
}

TEST_F(OwnBrainTest, GrenadeNodesOfABotShareOneCooldown)
{
	PutIdleBot();
	m_Bot->GetComponent<ObjectThrower3PV>()->SetThrowable(WeaponDefs::WeaponID::ThrowingKnife, 1);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 6.0f});
	DesireThrowGrenade inFight(10, 20, memory);
	DesireThrowGrenade onErrand(10, 20, memory);
	const auto wants = [&](DesireThrowGrenade& inNode) {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		inNode.OnTick(0.1f);
		return inNode.GetDesireAmount() > 0;
	};
	HumanResources& resources = *memory.HumanResources;
	auto& isThrowing = static_cast<ResourceReadOnlyInstance<bool>&>(resources.IsThrowingGrenade);
	for (const bool hasThrown : {false, true})
	{
		ASSERT_TRUE(
		    RunUntil([&] { return static_cast<int>(wants(inFight)) + static_cast<int>(wants(onErrand)) == 2; }, 5.0));
		inFight.OnDesireWin();
		Run(0.3);
		isThrowing.SetValue(hasThrown); // as the body does
		inFight.OnDesireLost();
		isThrowing.SetValue(false);
		EXPECT_EQ(resources.NextAllowedShootingAfterGrenadeThrowTimestamp.GetValue() > engine::Time::Now(), hasThrown);
		EXPECT_EQ(RunUntil([&] { return wants(onErrand); }, 5.0), !hasThrown) << "a hit can interrupt it before";
	}
	EXPECT_TRUE(RunUntil([&] { return wants(onErrand); }, 20.0));
}

TEST_F(OwnBrainTest, BotStaysOutOfItsOwnFlash)
{
	Begin(R"(<Behavior Type="Parallel">
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Selector">
			<Desire Type="ThrowGrenade" ParameterDesireValueBase="90" ParameterDesireValueWhileThrowing="95"><Behavior Type="ThrowGrenade"/></Desire>
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="SoldierAttackShoot"/></Desire>
		</Behavior></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Selector">
			<Desire Type="MoveToTarget" ParameterDesireValue="20" ParameterDesireWhileMoving="25"><Behavior Type="MoveToTarget"/></Desire>
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
		</Behavior></Desire>
	</Behavior>)");
	PutBot();
	m_Bot->GetComponent<ObjectThrower3PV>()->SetThrowable(WeaponDefs::WeaponID::FlashGrenade, 1);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 12.0f});
	const BehaviorNode former;
	// It stands still until the throw.
	memory.HumanResources->NextMoveToTargetTimeStamp.TryToSetResourceTo(engine::Time::Now() + 1.5, &former);
	const auto throws = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		return memory.HumanResources->IsThrowingGrenade.GetValue();
	};
	ASSERT_TRUE(RunUntil(throws, 3.0));
	const auto isBlinded = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		return memory.HumanResources->FlashHitTimestamp.GetValue() > 0.0;
	};
	EXPECT_FALSE(RunUntil(isBlinded, 3.0)) << m_Bot->Position().Z;
}

TEST_F(OwnBrainTest, BotDoesNotThrowBesideAMineOfItsSide)
{
	PutIdleBot();
	m_Bot->GetComponent<ObjectThrower3PV>()->SetThrowable(WeaponDefs::WeaponID::ThrowingKnife, 1);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 6.0f});
	engine::SceneObject& mine = PutMine(*m_Bot, {0.0f, 0.0f, -1.0f}, 4.0f);
	DesireThrowGrenade desire(10, 20, memory);
	const auto wantsToThrow = [&] {
		memory.Targets.RecommendedTarget = MindOf(enemy);
		desire.OnTick(0.1f);
		return desire.GetDesireAmount() > 0;
	};
	EXPECT_FALSE(RunUntil(wantsToThrow, 5.0));
	mine.SetPosition({0.0f, 0.0f, -8.0f});
	EXPECT_TRUE(RunUntil(wantsToThrow, 5.0));
}

TEST_F(OwnBrainTest, BotLeavesItsWayForAMineOnlyIfNoEnemyWillDisturbIt)
{
	PutIdleBot();
	engine::SceneObject& pouch = engine::SceneObject::Create("Pouch");
	pouch.SetParent(m_Bot.Get());
	auto& mines = pouch.AddComponent<AIAbilityTripMine>();
	mines.SetupAbility(AbilityType::TripMine);
	mines.m_RechargeTimerStart = -1000.0;
	engine::SceneObject::Create("Hints").AddComponent<TripMineHintManager>();
	engine::SceneObject& hint = engine::SceneObject::Create("Hint");
	hint.SetPosition({0.0f, 0.0f, -6.0f});
	hint.AddComponent<TripMineHint>();
	engine::SceneObject& enemy = PutEnemy({0.0f, 0.1f, 17.0f});
	MindOf(enemy).Side = MultiplayerDefs::Side::SideBlue;
	DesireUseAbilityActively desire(AbilityType::TripMine, 10, MindOf(*m_Bot).HumanMemory());
	const auto goes = [&] {
		desire.OnTick(0.1f);
		return desire.GetDesireAmount() > 0;
	};
	EXPECT_FALSE(RunUntil(goes, 6.0));
	enemy.SetPosition({0.0f, 0.1f, 22.0f});
	EXPECT_TRUE(RunUntil(goes, 6.0));
	enemy.SetPosition({0.0f, 0.1f, 17.0f});
	EXPECT_TRUE(goes()) << "it is on its way";
}

TEST_F(OwnBrainTest, BotDoesNotShootAtAMineBesideTeammates)
{
	PutIdleBot();
	const engine::SceneObject& mine = PutMine(PutEnemy({0.0f, 0.1f, 12.0f}), {0.0f, 0.0f, 8.0f}, 0.5f);
	Run(5.0); // it arms itself
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(mine), TeamAIDefs::Side::Team2);
	engine::SceneObject& mate = Put("Visitor", {1.0f, 0.1f, 8.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(mate), MindOf(*m_Bot).GetID().Side);
	DesireAttackTripMine desire(10, MindOf(*m_Bot).HumanMemory());
	const auto wantsToShoot = [&] {
		desire.OnTick(0.1f);
		return desire.GetDesireAmount() > 0;
	};
	EXPECT_FALSE(RunUntil(wantsToShoot, 5.0));
	mate.SetPosition({5.0f, 0.1f, 0.0f});
	EXPECT_TRUE(RunUntil(wantsToShoot, 5.0));
	const BehaviorNode throwing;
	MindOf(*m_Bot).HumanMemory().HumanResources->NextAllowedShootingAfterGrenadeThrowTimestamp.TryToSetResourceTo(
	    engine::Time::Now() + 10.0, &throwing);
	EXPECT_FALSE(RunUntil(wantsToShoot, 5.0)) << "the grenade would land at the mine";
}

TEST_F(OwnBrainTest, BotStopsFiringAtAMineWhenItIsBlinded)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="FlashReaction" ParameterDesireValueBase="800" ParameterDesireValueWhileReacting="800"><Behavior Type="FlashReaction"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="AttackTripMine"/></Desire>
	</Behavior>)");
	PutBot();
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	HumanResources& resources = *memory.HumanResources;
	memory.Targets.RecommendedTarget = MindOf(PutMine(PutEnemy({0.0f, 0.1f, 12.0f}), {0.0f, 0.0f, 8.0f}, 0.5f));
	const auto shoots = [&] { return resources.AttackShoot.GetValue(); };
	ASSERT_TRUE(RunUntil(shoots, 5.0));
	resources.FlashHitTimestamp.SetValue(engine::Time::Now());
	resources.FlashHitDuration.SetValue(4.0);
	EXPECT_TRUE(RunUntil([&] { return !shoots(); }, 2.0));
}

TEST_F(OwnBrainTest, DestroyingABotOfThePreviousMapLogsNoError)
{
	PutIdleBot();
	engine::FindComponent<BrainManager_Component>()->Holder().Destroy();
	Run(0.1);
	engine::Template::Load("Server/Minds").Instantiate({}, {});
	const LogLines log;
	m_Bot->Destroy();
	Run(0.1);
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
}

TEST_F(OwnBrainTest, HeavyBotWalksAsFastAsAHeavyPlayer)
{
	PutIdleBot();
	m_Bot->GetComponent<HumanGameData>()->SetIsMovementReduced(true);
	const BehaviorNode errand;
	HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	resources.MoveSpeed.TryToSetResourceTo(EnemyDefs::ActualHumanMoveSpeed::Fast, &errand);
	resources.MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, -16.0f), &errand);
	Run(2.0);
	const Vector3 start = m_Bot->Position();
	Run(2.0);
	EXPECT_NEAR(engine::Distance(m_Bot->Position(), start) / 2.0f, 2.4f, 0.3f);
}
