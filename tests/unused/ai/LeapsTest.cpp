// Jumps over obstacles, along walls and at enemies.

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "game/ai/controllers/StandardMoveHandler.h"
#include "game/ai/paths/LevelNavigation.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/defs/characters/EnemyAnimationDefs.h"
#include "unused/ai/controllers/JumpingHandler.h"
#include "unused/ai/nodes/moving/MovementNodes.h"

#include "tests/game/ai/LeapsTest.h"

#include <algorithm>
#include <cmath>

using engine::SceneObject;
using engine::Vector3;

namespace
{

class LeapingAnimator final : public HumanAnimator
{
protected:
	void SetupParts() override
	{
		m_PartMovement = std::make_unique<::PartMovement>(m_MovementData, *this);
		m_PartAttackMelee = std::make_unique<::PartAttackMelee>(m_AttackMeleeData, *this);
		m_PartJump = std::make_unique<::PartJump>(m_JumpData, *this);
	}
	void HandleDeath() override {}
	void RestoreAnimatorValues() override {}
};
const engine::Registration<LeapingAnimator> LEAPING_ANIMATOR("LeapingAnimator");

// What was observed on a path across the railings.
struct Crossing
{
	std::vector<int> Leaps; // jump types
	float Highest = 0.0f;   // metres
	float FarthestAside = 0.0f;
};

class RailingsTest : public LeapsTest
{
protected:
	// Puts two railings across the whole yard, and a link over both.
	void PutRailings(const std::string& inLink)
	{
		for (const float z : {-10.0f, -13.0f})
		{
			SceneObject& railing = SceneObject::Create("Railing");
			railing.SetPosition({0.0f, 0.5f, z});
			railing.AddComponent<engine::BoxCollider>().SetSize({70.0f, 1.0f, 0.1f});
		}
		engine::Template::Load("Arena/" + inLink)
		    .Instantiate(Vector3(0.0f, 0.05f, -8.9f), engine::Quaternion::LookRotation({0.0f, 0.0f, -1.0f}));
		SceneObject::Create("Ways").AddComponent<LevelNavigation>();
		Run(0.5);
	}
	Crossing GoTo(float inZ)
	{
		Crossing crossing;
		int last = 0;
		Resources().MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, inZ), &m_Errand);
		EXPECT_TRUE(RunUntil(
		    [&] {
			    const int leap = Animator().GetInteger(EnemyDefs::ParametersID::ID_JUMP);
			    if (leap != 0 && last == 0)
			    {
				    crossing.Leaps.push_back(leap);
			    }
			    last = leap;
			    const Vector3 place = m_Leaper->Position();
			    crossing.Highest = std::max(crossing.Highest, place.Y);
			    crossing.FarthestAside = std::min(crossing.FarthestAside, place.X);
			    return std::abs(place.Z - inZ) < 1.0f;
		    },
		    30.0))
		    << m_Leaper->Position().Z;
		EXPECT_TRUE(m_Leaper->GetComponent<engine::CharacterController>()->IsEnabled());
		EXPECT_FALSE(Memory().Script.ScriptOverride) << "the script has released the guard";
		return crossing;
	}

	BehaviorNode m_Errand;
};

} // namespace

TEST_F(RailingsTest, GuardJumpsOverEachRailingInBothDirections)
{
	PutRailings("Leaps");
	for (const float goal : {-17.0f, -2.0f})
	{
		const Crossing crossing = GoTo(goal);
		EXPECT_EQ(crossing.Leaps, (std::vector{1, 1})) << goal;
		EXPECT_GT(crossing.Highest, 2.0f);
	}
}

TEST_F(RailingsTest, DyingInTheAirEndsTheJump)
{
	PutRailings("Leaps");
	Resources().MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, -17.0f), &m_Errand);
	ASSERT_TRUE(RunUntil([&] { return m_Leaper->Position().Y > 1.0f; }, 20.0));
	EXPECT_TRUE(Memory().Script.IsBarAnimationRunning);
	m_Leaper->GetComponent<ObjectStatus>()->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
	Run(1.5); // the brain outlives the body by a second
	EXPECT_FALSE(Memory().Script.IsBarAnimationRunning);
	EXPECT_FALSE(Memory().Script.ScriptOverride);
}

TEST_F(RailingsTest, GuardRunsAlongTheWallOnTheNearerSide)
{
	PutRailings("WallRun");
	for (const auto& [goal, kind] :
	     {std::pair(-17.0f, EnemyDefs::JumpType::WallJumpRight), std::pair(-2.0f, EnemyDefs::JumpType::WallJumpLeft)})
	{
		const Crossing crossing = GoTo(goal);
		EXPECT_EQ(crossing.Leaps, std::vector{static_cast<int>(kind)}) << goal;
		EXPECT_LT(crossing.FarthestAside, -0.8f) << "close to the wall";
		EXPECT_GT(crossing.FarthestAside, -1.5f) << "not into the wall";
	}
}

TEST_F(LeapsTest, JumpAttackNeedsAnEnemyAFewMetresAhead)
{
	Memory().Status.CanJumpStandart = true;
	DesireJump wish({.DesireValue = 65, .DesireValueWhileJumping = 66}, Memory());
	struct Case
	{
		const char* Where;
		Vector3 Place;
		int Wish;
	};
	for (const Case& each : {Case{"too near", {0.0f, 0.1f, 1.0f}, 0}, Case{"too far", {0.0f, 0.1f, 6.0f}, 0},
	                         Case{"behind him", {0.0f, 0.1f, -3.0f}, 0}, Case{"on a roof", {0.0f, 2.1f, 2.5f}, 0},
	                         Case{"ahead", {0.0f, 0.1f, 3.0f}, 65}})
	{
		PutEnemy(each.Place);
		wish.OnTick(0.25f);
		EXPECT_EQ(wish.GetDesireAmount(), each.Wish) << each.Where;
	}
	BehaviorJump leap(2.0f, 4.0f, Memory());
	leap.OnActivate();
	leap.OnTick(0.25f);
	EXPECT_TRUE(Resources().Jump.GetValue());
	EXPECT_NE(Resources().AttackSide.GetValue(), EnemyDefs::AttackSide::Center);
	leap.OnDeactivate();
	EXPECT_FALSE(Resources().Jump.GetValue());
	Memory().Script.BlockJumping = true;
	wish.OnTick(0.25f);
	EXPECT_EQ(wish.GetDesireAmount(), 0);
}

TEST_F(LeapsTest, JumpAttackTurnsAMonsterToItsEnemyAndMovesItThere)
{
	SceneObject& monster = Put("Monster", {-10.0f, 0.1f, 0.0f});
	monster.SetActive(true);
	m_Enemy->SetPosition({-4.0f, 0.1f, 0.0f});
	Run(0.2);
	HumanMemory memory(TeamAIDefs::Side::Zombies);
	memory.RootTransform = monster;
	memory.Targets.RecommendedTarget = MindOf(*m_Enemy);
	auto& animator = *monster.GetComponent<HumanAnimator>();
	JumpingHandler leap(animator, *monster.GetComponent<engine::CharacterController>(), memory);
	const auto leapsUntil = [&](float inX) {
		return RunUntil(
		    [&] {
			    leap.Update({}, {});
			    return monster.Position().X > inX;
		    },
		    1.0);
	};
	leap.Activate();
	EXPECT_FALSE(leapsUntil(-9.5f)) << "it turns first";
	EXPECT_GT(monster.Forward().X, 0.99f);
	animator.Animator()->SetFloat(EnemyDefs::ParametersID::ID_JUMPING_SPEED, 4.0f); // as a clip's curve does
	EXPECT_TRUE(leapsUntil(-7.0f)) << monster.Position().X;
	leap.Deactivate();
}

TEST_F(LeapsTest, EnemyBehindARailingIsStruckDuringTheCrossing)
{
	Memory().Script.IsBarAnimationRunning = true;
	Memory().Script.BarEndPosition = {0.0f, 0.0f, 3.0f};
	BehaviorBarAnimation crossing(Memory());
	crossing.OnActivate();
	PutEnemy({0.0f, 0.1f, 9.0f});
	crossing.OnTick(0.25f);
	EXPECT_FALSE(Resources().AttackMelee.GetValue());
	PutEnemy({0.0f, 0.1f, 5.0f});
	crossing.OnTick(0.25f);
	EXPECT_TRUE(Resources().AttackMelee.GetValue());
	crossing.OnDeactivate();
	EXPECT_FALSE(Resources().AttackMelee.GetValue());
}

TEST_F(ArenaTest, ScanBlockersAreHiddenAndAvoidedAreasGetTheirRadius)
{
	const SceneObject& marks = Put("Marks", {});
	Run(0.2);
	EXPECT_FALSE(marks.Find("Mark")->IsActive()) << "markers are for level designers only";
	EXPECT_FLOAT_EQ(marks.Find("Room")->GetComponent<engine::SphereCollider>()->Radius(), 0.8f);
}
