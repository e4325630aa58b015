// Scripted enemies (waves, ambushes, guards), which the maps of the game don't use, in a small test level.

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/controllers/SoldierController.h"
#include "game/ai/cover/CoverManager.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/ragdoll/RagdollPart.h"
#include "game/defs/characters/EnemyAnimationDefs.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "unused/abilities/deployables/StormProjectile.h"
#include "unused/abilities/effects/StasisBubble.h"
#include "unused/ai/nodes/combat/CoverCombatNodes.h"
#include "unused/ai/nodes/combat/MeleeNodes.h"
#include "unused/ai/nodes/moving/MovementNodes.h"
#include "unused/ai/nodes/moving/POIItems.h"
#include "unused/ai/nodes/moving/POINodes.h"
#include "unused/ai/spawning/Despawner.h"
#include "unused/ai/spawning/EmitterRespawner.h"
#include "unused/ai/spawning/EnemyRespawner.h"
#include "unused/ai/spawning/EnemySpawningManager.h"
#include "unused/ai/spawning/EnemySpawningTrigger.h"
#include "unused/ai/spawning/RespawnerResourceContainer.h"
#include "unused/ai/spawning/ShiftRespawnerBasedOnEnemyHP.h"
#include "unused/ai/spawning/TeleportBubble.h"
#include "unused/characters/models/PooledEnemy.h"

#include "tests/game/ai/GuardTest.h"

#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Vector3;
using FactoryDefs::Parameters;

namespace
{

// --- Waves -----------------------------------------------------------------------------------------------------------

class WavesTest : public ArenaTest
{
protected:
	void SetUp() override
	{
		ArenaTest::SetUp();
		m_Visitor = Put("Visitor", {0.0f, 0.0f, -25.0f});
		m_Waves = Put("Waves", {});
	}
	static std::vector<PooledEnemy*> Alive()
	{
		std::vector<PooledEnemy*> alive = engine::FindComponents<PooledEnemy>();
		std::erase_if(alive,
		              [](const PooledEnemy* inEnemy) { return inEnemy->GetComponent<HumanStatus>()->IsDeath(); });
		return alive;
	}
	static void Kill(PooledEnemy& inEnemy)
	{
		inEnemy.GetComponent<HumanStatus>()->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
	}

	engine::Ref<SceneObject> m_Visitor;
	engine::Ref<SceneObject> m_Waves;
};

// --- Behaviour tree nodes that the bots' trees don't use ---

template <class Node>
FactoryDefs::CreateDesireDelegate Wants()
{
	return [](const Parameters& inParameters, BaseMemory& inMemory) {
		return std::make_unique<Node>(FactoryDefs::GetParameter<int>("ParameterDesireValue", inParameters), inMemory);
	};
}

template <class Node>
FactoryDefs::CreateDesireDelegate Wants(const std::string& inFirst, const std::string& inSecond)
{
	return [=](const Parameters& inParameters, BaseMemory& inMemory) {
		const int first = FactoryDefs::GetParameter<int>("ParameterDesireValue" + inFirst, inParameters);
		return std::make_unique<Node>(
		    first, FactoryDefs::GetParameter<int>("ParameterDesireValue" + inSecond, inParameters), inMemory);
	};
}

template <class Node, class... Args>
FactoryDefs::CreateBehaviorDelegate Does(Args... inArgs)
{
	return [=](const Parameters&, BaseMemory& inMemory) { return std::make_unique<Node>(inArgs..., inMemory); };
}

void RegisterNodes(BrainTreeBuilder& outBuilder)
{
	outBuilder.RegisterCustomDesire("Constant", [](const Parameters& inParameters, BaseMemory&) {
		return std::make_unique<DesireConstant>(FactoryDefs::GetParameter<int>("ParameterDesireValue", inParameters),
		                                        "");
	});
	outBuilder.RegisterCustomDesire("SideSwitched", Wants<DesireSideSwitched>());
	outBuilder.RegisterCustomDesire("BarAnimation", Wants<DesireBarAnimation>());
	outBuilder.RegisterCustomDesire("StandUp", Wants<DesireStandUp>("", "WhileStandingUp"));
	outBuilder.RegisterCustomDesire("FixWeapon", Wants<DesireFixWeapon>("", "WhileFixing"));
	outBuilder.RegisterCustomDesire("SoldierAttackMelee", Wants<DesireSoldierAttackMelee>("", "WhileAttacking"));
	outBuilder.RegisterCustomDesire("AttackMelee", Wants<DesireAttackMelee>("", "WhileAttacking"));
	outBuilder.RegisterCustomDesire("IdleMoveToPOI", Wants<DesireIdleMoveToPOI>());
	outBuilder.RegisterCustomDesire("ScriptOrIdle", Wants<DesireScriptOrIdle>("InScript", "WhenIdle"));
	outBuilder.RegisterCustomDesire("MoveFollow", Wants<DesireMoveFollow>());
	outBuilder.RegisterCustomDesire("MoveToLinkedCover", Wants<DesireMoveToLinkedCover>());
	outBuilder.RegisterCustomDesire("StayInCover", Wants<DesireStayInCover>());
	outBuilder.RegisterCustomDesire("SoldierCoverFireOrGrenade",
	                                Wants<DesireSoldierCoverFireOrGrenade>("", "InAction"));
	outBuilder.RegisterCustomDesire("Jump", [](const Parameters&, BaseMemory& inMemory) {
		return std::make_unique<DesireJump>(DesireJump::Settings{.DesireValue = 65, .DesireValueWhileJumping = 66},
		                                    inMemory);
	});
	outBuilder.RegisterCustomDesire("MoveToCover", [](const Parameters&, BaseMemory& inMemory) {
		return std::make_unique<DesireMoveToCover>(DesireMoveToCover::Settings{.DesireValue = 15}, inMemory);
	});
	outBuilder.RegisterCustomDesire("MoveToCoverWhenAttacked", [](const Parameters&, BaseMemory& inMemory) {
		return std::make_unique<DesireMoveToCoverWhenAttacked>(DesireMoveToCover::Settings{.DesireValue = 30}, 5.0f,
		                                                       inMemory);
	});

	outBuilder.RegisterCustomBehavior("Empty",
	                                  [](const Parameters&, BaseMemory&) { return std::make_unique<BehaviorNode>(); });
	outBuilder.RegisterCustomBehavior("SideSwitched", Does<BehaviorSideSwitched>());
	outBuilder.RegisterCustomBehavior("BarAnimation", Does<BehaviorBarAnimation>());
	outBuilder.RegisterCustomBehavior("SoldierAttackMelee", Does<BehaviorSoldierAttackMelee>());
	outBuilder.RegisterCustomBehavior("AttackMelee", Does<BehaviorAttackMelee>(true, false));
	outBuilder.RegisterCustomBehavior("Jump", Does<BehaviorJump>(2.0f, 4.0f));
	outBuilder.RegisterCustomBehavior("MoveToPOI", Does<BehaviorMoveToPOI>());
	outBuilder.RegisterCustomBehavior("DoPOIAction", Does<BehaviorDoPOIAction>());
	outBuilder.RegisterCustomBehavior("MoveFollow", [](const Parameters&, BaseMemory& inMemory) {
		return std::make_unique<BehaviorMoveFollow>(inMemory, 5.0f);
	});
	outBuilder.RegisterCustomBehavior("MoveToLinkedCover", Does<BehaviorMoveToLinkedCover>());
	outBuilder.RegisterCustomBehavior("StayInCover", Does<BehaviorStayInCover>());
	outBuilder.RegisterCustomBehavior("MoveToCover", Does<BehaviorMoveToCover>(BehaviorMoveToCover::Settings()));
	outBuilder.RegisterCustomBehavior("SoldierCoverFireOrGrenade", Does<BehaviorSoldierCoverFireOrGrenade>());
	outBuilder.RegisterCustomBehavior("SoldierIdleInCover", [](const Parameters&, BaseMemory& inMemory) {
		return std::make_unique<BehaviorSoldierIdleInCover>(inMemory, true);
	});
}

// The guard's behaviour tree, which BrainManager doesn't tick.
class GuardBrain
{
public:
	GuardBrain(const engine::SceneObject& inBody, HumanMemory& inMemory, const std::string& inBrain)
	    : m_Controller(inBody.GetComponent<AIController>())
	{
		const auto text = engine::Resources::Load<BrainText>("Brains/Arena/" + inBrain);
		BrainTreeBuilder builder({{GameDefs::EnemyType::BossSuperSoldier, text}});
		RegisterNodes(builder);
		Tree = builder.CreateBrainTree(GameDefs::EnemyType::BossSuperSoldier, inMemory);
		Tree->OnCreate();
		Tree->OnActivate();
	}

	// Ticks the behaviour tree as BrainManager does.
	bool ThinkUntil(const std::function<bool()>& inCondition, double inSeconds)
	{
		constexpr float PASS = 0.25f;
		for (double time = 0.0; time < inSeconds; time += PASS)
		{
			m_Controller->UnlockInternalResources();
			Tree->OnTick(PASS);
			if (RunFramesUntil(inCondition, PASS, 1e6))
			{
				return true;
			}
		}
		return false;
	}

	std::unique_ptr<BrainTree::Behavior> Tree;

private:
	engine::Ref<AIController> m_Controller;
};

} // namespace

TEST(WaveQueue, GroupsLimitTheEnemiesByThePlayerCount)
{
	using Wave = RespawnerResourceContainer::Wave;
	struct Case
	{
		int Clients;
		int Total;
		int AtOnce;
		int Count;
	};
	Wave wave;
	wave.m_GroupList.resize(1);
	for (const Case& each : {Case{1, 10, 7, 8}, Case{2, 11, 8, 8}, Case{3, 12, 9, 9}})
	{
		EXPECT_EQ(wave.GetTotalMaxAtOnce(each.Clients), each.Total);
		EXPECT_EQ(wave.GetMaxAtOnce(wave.m_GroupList[0], each.Clients), each.AtOnce);
		EXPECT_EQ(wave.GetEnemiesCount(wave.m_GroupList[0], each.Clients), each.Count);
	}

	auto& assets = wave.m_GroupList[0].m_Assets;
	assets.resize(3);
	assets[0].m_AssetName = "Boss";
	assets[0].m_OnlyOnceInWave = true;
	assets[1].m_AssetName = assets[2].m_AssetName = "Man";
	wave.Prepare(-1.0f, 1);
	EXPECT_EQ(wave.EnemyQueue.size(), 6U) << "eight, minus two for the bosses";
	EXPECT_EQ(wave.EnemyQueue.front().m_LiveEnemiesToContinueSpawning, 0);
	EXPECT_EQ(wave.CountAtOnce("Boss"), 1);
	EXPECT_EQ(wave.CountAtOnce("Man"), 5);

	wave.m_GroupList.emplace_back(); // a group without enemies
	wave.Prepare(-1.0f, 1);
	EXPECT_EQ(wave.EnemyQueue.size(), 6U);
}

TEST_F(WavesTest, AmbushClosesItsDoorsUntilTheFightIsOver)
{
	const auto& gate = *m_Waves->Find("Gate")->GetComponent<MovingDoor>();
	std::vector<TriggerDefs::Message> told;
	m_Waves->Find("Gate")->GetComponent<MovingDoor>()->OnMessageReceivedEvent.Add(
	    [&](TriggerDefs::Message inMessage) { told.push_back(inMessage); });
	ASSERT_TRUE(RunUntil([] { return EnemySpawningManager::ActiveSpawningManager()->IsReady(); }, 10.0));
	Run(3.0);
	EXPECT_TRUE(Alive().empty());
	m_Visitor->SetPosition({0.0f, 0.0f, -10.0f});
	ASSERT_TRUE(RunUntil([] { return Alive().size() == 2; }, 5.0));
	EXPECT_EQ(told, std::vector{TriggerDefs::Message::Disable});
	Run(2.0);
	for (PooledEnemy* enemy : Alive())
	{
		EXPECT_EQ(enemy->ResourceName, "Scripted_Raider");
		MindOf(enemy->Holder()).Notify(MindOf(*m_Visitor), BasicBrain::EventType::Damage);
	}
	Run(2.0);
	for (PooledEnemy* enemy : Alive())
	{
		Kill(*enemy);
	}
	EXPECT_TRUE(RunUntil([&] { return told.size() == 2; }, 20.0)) << gate.LogName();
	EXPECT_EQ(told.back(), TriggerDefs::Message::Enable);
	m_Visitor->SetPosition({0.0f, 0.0f, -25.0f});
	Run(0.5);
	m_Visitor->SetPosition({0.0f, 0.0f, -10.0f});
	Run(3.0);
	EXPECT_TRUE(Alive().empty()) << "it triggers once";
}

TEST_F(WavesTest, WaveSpawnsTwoAtATimeAndEndsWithTheLastEnemy)
{
	auto& respawner = *m_Waves->Find("Wave")->GetComponent<EnemyRespawner>();
	const auto& status = *m_Waves->Find("Wave")->GetComponent<ObjectStatus>();
	int ends = 0;
	respawner.OnSpawningFinished.Add([&] { ++ends; });
	respawner.FireTriggerMessage(TriggerDefs::Message::Oneshot, nullptr);
	int killed = 0;
	for (; killed < 4; ++killed)
	{
		ASSERT_TRUE(RunUntil([] { return !Alive().empty(); }, 30.0)) << killed;
		Run(3.0);
		EXPECT_LE(Alive().size(), 2U);
		EXPECT_EQ(ends, 0);
		Kill(*Alive().front());
	}
	EXPECT_TRUE(RunUntil([&] { return ends > 0; }, 20.0));
	EXPECT_TRUE(Alive().empty());
	EXPECT_TRUE(status.IsDeath()) << "its health is the rest of the wave";
	Run(5.0);
	EXPECT_EQ(ends, 1);
}

TEST_F(WavesTest, ReservesSpawnWheneverTheBossLosesEnoughHealth)
{
	m_Visitor->SetPosition({0.0f, 0.0f, -10.0f});
	const auto& ambush = *m_Waves->Find("Ambush/First")->GetComponent<EnemyEmitter>();
	ASSERT_TRUE(RunUntil([&] { return ambush.GetLastSpawnedObject() != nullptr; }, 15.0));
	auto& health = *ambush.GetLastSpawnedObject()->GetComponent<HumanStatus>();
	auto& reserves = *m_Waves->Find("Wave")->GetComponent<EnemyRespawner>();
	m_Waves->Find("Reserve")->GetComponent<ShiftRespawnerBasedOnEnemyHP>()->SetEnabled(true);
	struct Case
	{
		float Health; // fraction of the maximum
		bool AreCalled;
	};
	for (const Case& each : {Case{0.9f, false}, Case{0.6f, true}, Case{0.55f, false}, Case{0.4f, true}})
	{
		reserves.SetEnabled(false);
		health.SetActualHP(each.Health * health.MaximumHP());
		Run(2.5);
		EXPECT_EQ(reserves.IsEnabled(), each.AreCalled) << each.Health;
	}
}

TEST_F(WavesTest, LeavingTheAreaRemovesItsEnemies)
{
	m_Waves->Find("Wave")->GetComponent<EnemyRespawner>()->SetEnabled(true);
	ASSERT_TRUE(RunUntil([] { return !Alive().empty(); }, 30.0));
	m_Visitor->SetPosition({-20.0f, 0.0f, -20.0f});
	ASSERT_TRUE(RunUntil([&] { return !m_Waves->Find("Exit")->IsActive(); }, 2.0));
	Run(10.0);
	EXPECT_TRUE(Alive().empty());
}

TEST_F(WavesTest, BubbleGrowsAndDisappearsAfterBursting)
{
	auto& arrival = *m_Waves->Find("Arrival")->GetComponent<TeleportBubble>();
	const SceneObject& bubble = *m_Waves->Find("Arrival/Bubble");
	EXPECT_FALSE(bubble.IsActive());
	arrival.SetEnabled(true);
	Run(1.5);
	EXPECT_LT(bubble.LocalScale().X, 0.1f);
	Run(1.5);
	EXPECT_FLOAT_EQ(bubble.LocalScale().X, 2.0f);
	arrival.SetEnabled(false);
	Run(1.0);
	arrival.SetEnabled(true);
	Run(2.0);
	EXPECT_TRUE(bubble.IsActive()) << "enabled again in the meantime";
	arrival.SetEnabled(false);
	Run(2.5);
	EXPECT_FALSE(bubble.IsActive());
}

TEST_F(GuardTest, PatrolsAndPlaysAnimationsOnTheWay)
{
	const SceneObject& post = Put("Post", {});
	Memory().Status.IsInIdle = true;
	Memory().Script.ActualPOI = post.Find("Pass")->GetComponent<POIItem>();
	int looks = 0;
	post.Find("Look")->GetComponent<POIItemPlayAnimation>()->OnAnimationSet.Add([&](POIItemPlayAnimation&) {
		++looks;
		// As the event at the end of the clip does.
		m_Body->GetComponent<HumanAnimator>()->OnCustomAnimationProgressChanged(1.0f);
	});
	GuardBrain brain(*m_Body, Memory(), "Guard");
	for (const char* place : {"Pass", "Look", "Wait"})
	{
		const Vector3 goal = post.Find(place)->Position();
		EXPECT_TRUE(brain.ThinkUntil([&] { return engine::Distance(m_Body->Position(), goal) < 0.8f; }, 60.0)) << place;
	}
	EXPECT_EQ(looks, 1);
}

TEST_F(GuardTest, KicksNearEnemiesAndFollowsFleeingOnes)
{
	GuardBrain brain(*m_Body, Memory(), "Guard");
	constexpr int OTHERS = 10;
	m_Visitor->SetLayer(OTHERS); // otherwise the visitor's collider would block the view
	m_Visitor->SetPosition({0.0f, 0.1f, 1.2f});
	Target();
	const auto& health = *m_Visitor->GetComponent<HumanStatus>();
	const float healthy = health.ActualHP();
	EXPECT_TRUE(
	    brain.ThinkUntil([&] { return Resources().IsAttacking.GetValue() == EnemyDefs::AttackType::Melee; }, 10.0));
	EXPECT_TRUE(brain.ThinkUntil([&] { return health.ActualHP() < healthy; }, 2.0)) << "the kick causes damage";

	m_Visitor->SetPosition({0.0f, 0.1f, -15.0f});
	Target();
	EXPECT_TRUE(
	    brain.ThinkUntil([&] { return engine::Distance(m_Body->Position(), m_Visitor->Position()) < 1.5f; }, 30.0));
	EXPECT_EQ(Resources().MoveSpeed.GetValue(), EnemyDefs::ActualHumanMoveSpeed::Fast);

	Memory().Script.SideSwitched = true;
	EXPECT_TRUE(brain.ThinkUntil([&] { return !Memory().Script.SideSwitched; }, 5.0));
	EXPECT_FALSE(Memory().Targets.RecommendedTarget) << "the former enemy is a teammate now";
}

TEST_F(GuardTest, StrikesWithTheRemainingArm)
{
	GuardBrain brain(*m_Body, Memory(), "Brawler");
	m_Visitor->SetPosition({0.0f, 0.1f, 0.8f});
	Target();
	Memory().Targets.SetRecommendedMovePosition({0.0f, 0.1f, 0.5f}); // as near as the guard can get
	const auto strikes = [this] { return Resources().AttackMelee.GetValue(); };
	ASSERT_TRUE(brain.ThinkUntil(strikes, 5.0));
	static_cast<ResourceReadOnlyInstance<bool>&>(Resources().LeftArmDestroyed).SetValue(true); // as the body does
	brain.Tree->OnTick(0.25f);
	for (int strike = 0; strike < 30; ++strike)
	{
		EXPECT_NE(Resources().AttackSide.GetValue(), EnemyDefs::AttackSide::Left);
		EXPECT_EQ(Resources().AttackPower.GetValue(), EnemyDefs::AttackPower::Heavy);
		brain.Tree->OnTick(0.25f);
	}
	m_Visitor->SetPosition({0.0f, 0.1f, -3.0f});
	Target();
	EXPECT_TRUE(brain.ThinkUntil([&] { return !strikes(); }, 5.0)) << "the enemy is gone";
}

TEST_F(GuardTest, ThrowsAGrenadeFromCover)
{
	m_Body->SetPosition({-5.0f, 0.1f, 3.0f});
	m_Visitor->SetPosition({-4.0f, 0.1f, 17.0f});
	Run(0.5);
	Target();
	GuardBrain brain(*m_Body, Memory(), "InCover");
	EXPECT_TRUE(brain.ThinkUntil([&] { return Resources().IsInCover.GetValue(); }, 30.0));
	EXPECT_TRUE(brain.ThinkUntil([] { return engine::FindComponent<GrenadeBullet>() != nullptr; }, 60.0));
	brain.Tree->OnDeactivate();
	brain.Tree->OnDestroy();
}

TEST_F(GuardTest, SidestepsToALinkedCoverThatAllowsShooting)
{
	const Vector3 enemy(20.0f, 0.0f, 1.75f);
	// Both behind the tall wall in the east, the second one near its end.
	const auto makeCover = [](float inZ) -> GroundCover& {
		SceneObject& object = SceneObject::Create("Cover");
		object.SetPose({11.4f, 0.0f, inZ}, engine::Quaternion::LookRotation({1.0f, 0.0f, 0.0f}));
		return object.AddComponent<GroundCover>();
	};
	GroundCover& cover = makeCover(0.0f);
	GroundCover& other = makeCover(enemy.Z);
	cover.SetLinkedCover(&other);
	other.SetLinkedCover(&cover);
	ASSERT_EQ(Cover::CanShootAt(&cover, enemy), 0);
	ASSERT_NE(Cover::CanShootAt(&other, enemy), 0);

	m_Body->SetPosition(cover.Position());
	m_Visitor->SetPosition(enemy);
	Run(0.5);
	Target();
	CoverData data;
	data.m_Brain = MindOf(*m_Visitor);
	data.m_Cover = cover;
	Memory().Targets.RecommendedCover.SetValue(cover);
	Memory().Targets.RecommendedCoverData = std::make_shared<Cover::CoverDataList>(1, data);
	const BehaviorNode arrival;
	Resources().IsInCover.TryToSetResourceTo(true, &arrival);
	GuardBrain brain(*m_Body, Memory(), "Aside");
	const auto isThere = [&] { return engine::Distance(m_Body->Position(), other.Position()) < 0.35f; };
	EXPECT_TRUE(brain.ThinkUntil(isThere, 10.0));
	EXPECT_TRUE(brain.ThinkUntil([&] { return Resources().IsInCover.GetValue(); }, 2.0));
}

TEST_F(ArenaTest, HealedCompanionThinksAgain)
{
	const SceneObject& companion = Put("Friend", {});
	const auto& mind = *companion.GetComponent<HumanBrain_Component>();
	auto& status = *companion.GetComponent<HumanStatus>();
	Run(0.2);
	EXPECT_TRUE(mind.IsEnabled());
	status.SetHPDoDamage(0.0f);
	EXPECT_FALSE(mind.IsEnabled());
	status.SetHPDoDamage(40.0f);
	EXPECT_TRUE(mind.IsEnabled());
}

TEST_F(GuardTest, StasisBubbleHoldsAndDropsTheGuard)
{
	auto& bubble = *Put("Stasis", {}).GetComponent<StasisBubble>();
	bubble.SetTarget(&MindOf(*m_Body));
	bubble.SetDuration(3.0f);
	bubble.Restart();
	const RagdollController& body = *m_Body->GetComponent<RagdollController>();
	RagdollPart& chest = *body.GetPart(engine::BodyBone::Chest);
	const Vector3 held = chest.Holder().Position();
	Run(2.5);
	EXPECT_TRUE(Memory().Status.IsInRagdoll);
	EXPECT_LT(engine::Distance(chest.Holder().Position(), held), 0.05f);
	EXPECT_GT(bubble.Holder().LocalScale().X, 1.8f) << "it contains the whole guard";
	EXPECT_TRUE(RunUntil([&] { return chest.Holder().Position().Y < held.Y - 0.4f; }, 5.0)) << "the guard falls";
	EXPECT_TRUE(RunUntil([&] { return !bubble.Holder().IsActive(); }, 3.0));
	EXPECT_TRUE(RunUntil([&] { return !Memory().Status.IsInRagdoll; }, 15.0)) << "the guard stands up again";
}

TEST_F(GuardTest, StormFliesUntilItHitsSomething)
{
	auto& storm = *Put("Storm", {-6.0f, 0.6f, 0.0f}).GetComponent<StormProjectile>();
	int explosions = 0;
	storm.OnExplosion.Add([&] { ++explosions; });
	storm.ActivateMovement();
	Run(1.5);
	EXPECT_EQ(explosions, 0);
	EXPECT_GT(storm.Holder().Position().Z, 3.0f);
	EXPECT_TRUE(RunUntil([&] { return explosions > 0; }, 5.0)) << "it hits the wall";
	Run(3.0);
	EXPECT_EQ(explosions, 1);
}
