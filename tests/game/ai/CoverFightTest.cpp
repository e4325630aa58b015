// Integration tests of the bots' behaviour tree: each node can be right by itself, and the bot still stand in cover
// without firing.

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSeeker.h"
#include "engine/physics/Collider.h"
#include "game/ai/cover/CoverDefs.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/BrainTreeBuilder.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/BattleManager.h"
#include "tests/game/ai/Arena.h"

#include <algorithm>
#include <functional>
#include <numbers>

using engine::SceneObject;
using engine::Vector3;

namespace
{

class CoverFightTest : public ArenaTest
{
protected:
	void SetUp() override
	{
		AddTestData();
		// Only the fight part of the soldier's tree, so that a fight needs no match around it.
		ReplaceData("Brains/Soldier.xml", R"(<Behavior Type="Parallel">
			<Desire Type="Constant" ParameterDesireValue="1">$$Brains/Parts/Fight$$</Desire>
		</Behavior>)");
		Open();
	}
	void Begin(const Vector3& inPlace, const Vector3& inEnemy)
	{
		m_Bot = engine::Template::Load("Characters/Scripted_VictorHale").Instantiate(inPlace, {});
		m_Bot->SetActive(true);
		m_Enemy = PutEnemy(inEnemy);
		Run(0.5);
		BrainManager_Component::Instance()->StartBrainTicking();
	}
	static SceneObject& PutEnemy(const Vector3& inPosition)
	{
		SceneObject& enemy = Put("Visitor", inPosition);
		enemy.SetLayer(14); // layer of characters; the default one blocks sight
		TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(enemy), TeamAIDefs::Side::Team2);
		return enemy;
	}
	HumanMemory& Memory() const { return MindOf(*m_Bot).HumanMemory(); }
	HumanResources& Resources() const { return *Memory().HumanResources; }
	// Sets the target and the permission to attack every frame, as squad and weapon do. Returns whether the condition
	// was met in time.
	bool FightUntil(const std::function<bool()>& inCondition, double inSeconds)
	{
		const auto fight = [&] {
			Memory().Targets.RecommendedTarget = MindOf(*m_Enemy);
			static_cast<ResourceReadOnlyInstance<bool>&>(Resources().CanAttack).SetValue(true);
			return inCondition();
		};
		return RunUntil(fight, inSeconds);
	}

	engine::Ref<SceneObject> m_Bot;
	engine::Ref<SceneObject> m_Enemy;
};

} // namespace

TEST_F(CoverFightTest, BotFightsFromItsCoverUntilTheEnemyIsClose)
{
	Begin({-5.0f, 0.1f, 3.0f}, {-4.0f, 0.1f, 17.0f});
	const auto fires = [&] { return Resources().IsInCover.GetValue() && Resources().AttackShoot.GetValue(); };
	ASSERT_TRUE(FightUntil(fires, 60.0)) << m_Bot->Position().X << ' ' << m_Bot->Position().Z;
	const GroundCover* const cover = Memory().Targets.RecommendedCover.Value().Get();
	ASSERT_NE(cover, nullptr);
	EXPECT_LT(engine::Distance(cover->Position(), m_Bot->Position()), 1.0f);
	Run(1.0);
	EXPECT_TRUE(fires()) << "it keeps firing after one shot";

	// A cover against a distant enemy is useless once the enemy is close.
	m_Enemy->SetPosition(m_Bot->Position() + Vector3(0.0f, 0.0f, -2.5f));
	EXPECT_TRUE(FightUntil([&] { return !Resources().IsInCover.GetValue(); }, 20.0));
}

TEST_F(CoverFightTest, BotGoesOnToItsCoverAfterStoppingToShootAtAMine)
{
	Begin({-5.0f, 0.1f, 3.0f}, {-4.0f, 0.1f, 17.0f});
	const auto isInCover = [&] { return Resources().IsInCover.GetValue(); };
	ASSERT_TRUE(FightUntil([&] { return Resources().IsMovingToCover.GetValue() && !isInCover(); }, 20.0));
	static_cast<ResourceInstance<Vector3>&>(Resources().MovePosition).SetValue(m_Bot->Position());
	EXPECT_TRUE(FightUntil(isInCover, 5.0)) << m_Bot->Position().X << ' ' << m_Bot->Position().Z;
}

TEST_F(CoverFightTest, BotLeavesItsCoverToAPlayer)
{
	const auto findCover = [&] {
		Begin({-5.0f, 0.1f, 3.0f}, {-4.0f, 0.1f, 17.0f});
		EXPECT_TRUE(FightUntil([&] { return Resources().IsInCover.GetValue(); }, 20.0));
		const Vector3 place = m_Bot->Position();
		m_Bot->Destroy();
		m_Enemy->Destroy();
		return place;
	};
	const Vector3 favourite = findCover();
	Put("Visitor", favourite);
	EXPECT_GT(engine::Distance(findCover(), favourite), 0.6f);
}

TEST_F(CoverFightTest, BotInCoverShootsAtTheEnemyInSightIfItsTargetIsHidden)
{
	Begin({-5.0f, 0.1f, 3.0f}, {-4.0f, 0.1f, 17.0f});
	const auto fires = [&] { return Resources().IsInCover.GetValue() && Resources().AttackShoot.GetValue(); };
	ASSERT_TRUE(FightUntil(fires, 60.0));
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetPosition({-4.0f, 2.0f, 16.0f});
	wall.AddComponent<engine::BoxCollider>().SetSize({12.0f, 4.0f, 0.2f});
	EXPECT_TRUE(FightUntil([&] { return !fires(); }, 1.5)) << "the wall stops the bullets";

	const SceneObject& other = PutEnemy({2.0f, 0.1f, 14.0f});
	EXPECT_TRUE(FightUntil([&] { return Resources().AttackShoot.GetValue(); }, 2.0));
	EXPECT_EQ(Resources().LookTransform.GetValue().Get(), MindOf(other).Memory().GetShootAtTransform());
}

TEST_F(CoverFightTest, BotRetreatsFromACloseEnemyInOneMove)
{
	Begin({0.0f, 0.1f, 0.0f}, {0.0f, 0.1f, 2.9f});
	const auto distance = [&] { return engine::Distance(m_Bot->Position(), m_Enemy->Position()); };
	EXPECT_TRUE(FightUntil([&] { return distance() > 5.5f; }, 4.0))
	    << "in one go, and not step by step: " << distance();
}

TEST_F(CoverFightTest, BotMovesWhileReloadingInTheOpen)
{
	Begin({0.0f, 0.1f, 0.0f}, {0.0f, 0.1f, 9.0f});
	const BehaviorNode node;
	const Vector3 start = m_Bot->Position();
	const auto hasMoved = [&] {
		// As right after a fight: the timestamps keep the bot where it is.
		const double later = engine::Time::Now() + 5.0;
		Resources().NextMoveToCoverTimeStamp.TryToSetResourceTo(later, &node);
		Resources().NextMoveToTargetTimeStamp.TryToSetResourceTo(later, &node);
		static_cast<ResourceReadOnlyInstance<bool>&>(Resources().IsReloading).SetValue(true);
		return engine::Distance(m_Bot->Position(), start) > 1.5f;
	};
	ASSERT_FALSE(hasMoved()); // sets the timestamps before the first brain tick
	EXPECT_TRUE(FightUntil(hasMoved, 5.0)) << m_Bot->Position().X << ' ' << m_Bot->Position().Z;
}

TEST_F(CoverFightTest, BotReloadingBesideAWallStepsBehindIt)
{
	Begin({12.8f, 0.1f, 2.9f}, {4.0f, 0.1f, 3.0f});
	const auto isHidden = [&] {
		static_cast<ResourceReadOnlyInstance<bool>&>(Resources().IsReloading).SetValue(true);
		return !HasLineOfSight(ChestPositionOf(Memory()), m_Enemy->Position() + Vector3::Up() * 1.3f, SIGHT_LAYERS);
	};
	ASSERT_FALSE(isHidden());
	EXPECT_TRUE(FightUntil(isHidden, 5.0)) << m_Bot->Position().X << ' ' << m_Bot->Position().Z;
}

TEST_F(CoverFightTest, BotHitFromAfarShootsBack)
{
	Begin({0.0f, 0.1f, -14.0f}, {0.0f, 0.1f, 14.0f});
	const auto fires = [&] { return Resources().AttackShoot.GetValue(); };
	EXPECT_FALSE(FightUntil(fires, 1.0)) << "bots don't start a fight at 28 m";
	m_Bot->SetPosition({0.0f, 0.1f, -14.0f}); // undoes the approach
	const HitInfo hit(&MindOf(*m_Enemy), &*m_Enemy, m_Bot->Position(), Vector3::Forward(), -Vector3::Forward(),
	                  WeaponDefs::WeaponID::M16);
	m_Bot->GetComponent<ObjectStatus>()->DoDamage(1.0f, DestructionDefs::DamageType::ShotSmall, &hit);
	EXPECT_TRUE(FightUntil(fires, 3.0));
	EXPECT_GT(engine::Distance(m_Bot->Position(), m_Enemy->Position()), 20.0f);
}

TEST_F(CoverFightTest, BotStopsLookingAtADistantEnemyWhoHasHidden)
{
	Begin({0.0f, 0.1f, -14.0f}, {0.0f, 0.1f, 14.0f});
	auto& look = static_cast<ResourceInstance<engine::Ref<SceneObject>>&>(Resources().LookTransform);
	look.SetValue(MindOf(*m_Enemy).Memory().GetShootAtTransform());
	EXPECT_TRUE(FightUntil([&] { return !look.GetValue(); }, 1.5));
}

TEST_F(CoverFightTest, AVansOpenDoorShieldsPeopleBehindItButNotInIt)
{
	engine::Template::Load("Entities/car_van_player").Instantiate();
	Run(0.1);
	const Vector3 shooter{1.4f, 1.3f, -12.0f};
	EXPECT_FALSE(HasBulletOnlyObstacle(shooter, {1.4f, 1.3f, -2.57f}));
	EXPECT_TRUE(HasBulletOnlyObstacle(shooter, {1.4f, 1.3f, -1.9f}));
}

TEST_F(CoverFightTest, BotReturnsToItsCoverAfterLeaningOut)
{
	Begin({11.4f, 0.1f, 1.75f}, {20.0f, 0.1f, 10.0f});
	SceneObject& object = SceneObject::Create("Cover");
	object.SetPose({11.4f, 0.0f, 1.75f}, engine::Quaternion::LookRotation({1.0f, 0.0f, 0.0f}));
	GroundCover& cover = object.AddComponent<GroundCover>();
	BrainManager_Component::Instance()->StopBrainTicking();
	Run(1.0);
	m_Bot->SetPosition(cover.Position());
	Memory().Targets.RecommendedCover.SetValue(cover);
	const BehaviorNode node;
	for (const auto pose : {EnemyDefs::LeanPose::Left, EnemyDefs::LeanPose::Right})
	{
		Resources().LookDirection.TryToSetResourceTo(m_Bot->Forward(), &node);
		Resources().LeanPose.TryToSetResourceTo(pose, &node);
		Run(2.5);
		EXPECT_GT(engine::Distance(m_Bot->Position(), cover.Position()), 0.35f);
		Resources().LeanPose.TryToSetResourceTo(EnemyDefs::LeanPose::None, &node);
		Run(2.5);
		EXPECT_TRUE(cover.IsPlaceOf(m_Bot->Position())) << engine::Distance(m_Bot->Position(), cover.Position());
	}

	Resources().LeanPose.TryToSetResourceTo(EnemyDefs::LeanPose::Left, &node);
	Run(0.3);
	m_Bot->GetComponent<HumanStatus>()->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
	const Vector3 place = m_Bot->Position();
	Run(1.5);
	EXPECT_LT(engine::Distance(m_Bot->Position(), place), 0.05f) << "dead bots don't lean";
}

TEST_F(CoverFightTest, PathsLeadAroundAnOccupiedCover)
{
	Begin({0.0f, 0.1f, 0.0f}, {20.0f, 0.1f, 20.0f});
	const auto covers = engine::FindComponents<GroundCover>();
	ASSERT_FALSE(covers.empty());
	GroundCover& cover = *covers.front();
	const Vector3 along = cover.Holder().Right() * 3.0f;
	auto& seeker = SceneObject::Create("Seeker").AddComponent<engine::PathSeeker>();
	const auto nearestOnWay = [&] {
		const auto path =
		    std::make_shared<engine::NavigationPath>(0, cover.Position() - along, cover.Position() + along);
		EXPECT_TRUE(seeker.StartPath(path));
		EXPECT_TRUE(RunUntil([&] { return seeker.IsDone(); }, 5.0));
		float nearest = 100.0f;
		for (std::size_t i = 1; i < path->Points.size(); ++i)
		{
			for (float share = 0.0f; share <= 1.0f; share += 0.02f)
			{
				const Vector3 point = engine::Lerp(path->Points[i - 1], path->Points[i], share);
				nearest = std::min(nearest, engine::Distance(point, cover.Position()));
			}
		}
		return nearest;
	};
	EXPECT_LT(nearestOnWay(), 0.3f);
	cover.Lock(&MindOf(*m_Enemy));
	EXPECT_GT(nearestOnWay(), 0.5f);
	cover.Unlock(&MindOf(*m_Enemy));
	EXPECT_LT(nearestOnWay(), 0.3f);
}

TEST_F(CoverFightTest, UnreachableGoalIsReportedRepeatedly)
{
	Begin({0.0f, 0.1f, 0.0f}, {20.0f, 0.1f, 20.0f});
	BrainManager_Component::Instance()->StopBrainTicking();
	auto* const agent = m_Bot->GetComponentInChildren<AIAgentPath>(true);
	int failures = 0;
	agent->OnPathFailed.Add([&](int inCount) { failures = inCount; });
	const BehaviorNode node;
	Resources().MovePosition.TryToSetResourceTo(Vector3(500.0f, 0.0f, 0.0f), &node);
	EXPECT_TRUE(RunUntil([&] { return failures >= 3; }, 20.0));
}

TEST_F(CoverFightTest, DeadCharacterWithADisabledBrainLeavesTheBattle)
{
	Begin({0.0f, 0.1f, 0.0f}, {20.0f, 0.1f, 20.0f});
	BrainManager_Component::Instance()->StopBrainTicking();
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(*m_Bot), TeamAIDefs::Side::Team2);
	BattleManager& battle = *BattleManager::Instance();
	battle.RegisterToBattle(MindOf(*m_Bot));
	ASSERT_EQ(battle.GetCombatantsCount(), 1);
	int left = -1;
	battle.OnDeath.Add([&](int inLeft, BasicBrain&, BasicBrain*) { left = inLeft; });
	m_Bot->GetComponentInChildren<HumanBrain_Component>()->SetEnabled(false); // as a player's brain is
	m_Bot->GetComponent<HumanStatus>()->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_EQ(left, 0);
	EXPECT_EQ(battle.GetCombatantsCount(), 0);
}

TEST_F(CoverFightTest, MalformedBrainFileIsNamedAndDoesNotCrashTheServer)
{
	ReplaceData("Brains/Parts/Broken.xml", "<!-- The selector is not closed -->\n<Behavior Type=\"Selector\">\n"
	                                       "\t<Desire Type=\"True\">\n</Behavior>\n");
	const auto text = std::make_shared<BrainText>(
	    BrainText{"<Behavior Type='Parallel'>$$Brains/Parts/Broken$$</Behavior>", "Brains/Whole.xml"});
	try
	{
		const BrainTreeBuilder builder({{GameDefs::EnemyType::BossSuperSoldier, text}});
		ADD_FAILURE() << "the file was accepted";
	}
	catch (const std::exception& error)
	{
		EXPECT_EQ(std::string(error.what()).find("Brains/Parts/Broken.xml, line 4: "), 0U) << error.what();
	}

	// As in a level whose AI managers could not be created.
	SceneObject& minds = SceneObject::Create("Minds");
	minds.SetActive(false);
	minds.AddComponent<BrainManager_Component>();
	minds.Destroy();
	Run(0.5);
}

TEST(CoverDefs, BearingIgnoresTheHeightDifference)
{
	for (const Vector3& way : {Vector3(0.0f, 0.0f, 5.0f), Vector3(1.0f, 0.0f, -5.0f), Vector3(-5.0f, 0.0f, 0.5f)})
	{
		for (const float height : {-4.0f, 4.0f})
		{
			EXPECT_FLOAT_EQ(CoverDefs::GetBearing(way + Vector3::Up() * height), CoverDefs::GetBearing(way));
		}
	}
	EXPECT_FLOAT_EQ(CoverDefs::GetBearing({-5.0f, 0.0f, 0.0f}), 1.5f * std::numbers::pi_v<float>);
	EXPECT_FLOAT_EQ(CoverDefs::GetBearing(Vector3::Up()), 0.0f);
}
