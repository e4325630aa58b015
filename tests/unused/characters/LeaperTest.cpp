// Abilities of special enemies: jumping at an enemy, screaming and vomiting.

#include "engine/animation/Animator.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/render/Light.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/moves/SoldierPartAttackShoot.h"
#include "game/characters/moves/SoldierPartMovement.h"
#include "tests/game/weapons/ShootingRange.h"
#include "unused/weapons/explosives/AbilityVomit.h"

#include <gmock/gmock.h>

using EnemyDefs::ActualHumanPosition;
using ReactionDefs::AnimatorStateProgress;
using ::testing::ElementsAre;

namespace
{

class LeaperAnimator final : public HumanAnimator
{
public:
	static void Describe(engine::TypeDescription& outType) { HumanAnimator::Describe(outType); }

protected:
	void SetupParts() override
	{
		m_PartMovement = std::make_unique<SoldierPartMovement>(m_MovementData, *this);
		m_PartJump = std::make_unique<::PartJump>(m_JumpData, *this);
		m_PartAttackMelee = std::make_unique<::PartAttackMelee>(m_AttackMeleeData, *this);
		m_PartAttackShoot = std::make_unique<SoldierPartAttackShoot>(m_AttackShootData, *this);
	}
	void HandleDeath() override {}
	void RestoreAnimatorValues() override {}
};
const engine::Registration<LeaperAnimator> LEAPER_ANIMATOR("LeaperAnimator");

class LeaperTest : public ShootingRange
{
protected:
	LeaperTest()
	{
		engine::Storage::Write("Leaper.animator", R"(<Controller>
			<Bool Name="Attack"/><Float Name="Random_Atack"/><Float Name="JumpingSpeed" Value="3"/>
			<Layer Name="Base Layer">
				<State Name="Locomotion" Length="1" Loop="true"><To State="Attacks Distance.attack_distance_a" When="Attack"/></State>
				<Tree Name="Attacks Distance">
					<State Name="attack_distance_a" Length="0.4"><To State="Attacks Distance.attack_distance_c" Exit="1"/></State>
					<State Name="attack_distance_c" Length="0.4"><To State="Locomotion" Exit="1"/></State>
				</Tree>
			</Layer>
		</Controller>)");
		MakeTemplate("Scream", R"(<Object name="Scream"><Light/></Object>)");
		MakeTemplate("Stream", R"(<Object name="Stream">
			<AbilityVomitEnemyMouth m_VomitParticleSystem="."/><ParticleSystem Duration="0.5"/></Object>)");
		m_Leaper = MakeTemplate("Leaper", R"(<Object name="Leaper">
			<Animator Controller="Leaper"/>
			<LeaperAnimator><m_MovementData m_HasLocomotion="true"/><m_JumpData m_CanJumpStandart="true" m_CanJumpToProne="true"/></LeaperAnimator>
			<EnemyInitializer m_Brain="Brain"/>
			<HumanScreamAndVomitThrower m_EnemyInitializer="." m_ThrowFrom="Head" m_TemplateToThrow="Scream" m_ObjectToVomit="Stream"/>
			<Object name="Brain"><HumanBrain_Component m_Type="Empty" m_ChestTransform="../Head" m_HeadTransform="../Head"/></Object>
			<Object name="Head" position="0 1.7 0"/>
		</Object>)")
		               .Instantiate();
		RunSeconds(0.2);
	}
	LeaperAnimator& Animation() const { return *m_Leaper->GetComponent<LeaperAnimator>(); }

	engine::Ref<engine::SceneObject> m_Leaper;
};

} // namespace

TEST_F(LeaperTest, ConsecutiveJumpsCountAsOneAndEndOnTheGround)
{
	PartJump& jump = *Animation().PartJump();
	std::vector<AnimatorStateProgress> heard;
	jump.OnJumpStateChanged.Add([&heard](AnimatorStateProgress inProgress) { heard.push_back(inProgress); });
	std::vector<ActualHumanPosition> poses;
	Animation().PartMovement()->OnChangingPose.Add(
	    [&poses](AnimatorStateProgress, ActualHumanPosition inPose) { poses.push_back(inPose); });
	EXPECT_EQ(jump.JumpingSpeed(), 3.0f);
	jump.SetJumpAttack(true);
	RunSeconds(0.6);
	EXPECT_THAT(heard, ElementsAre(AnimatorStateProgress::Began));
	EXPECT_THAT(poses, ElementsAre(ActualHumanPosition::MovingToProne)) << "lands prone";
	jump.SetJumpAttack(false);
	RunSeconds(0.6);
	EXPECT_THAT(heard, ElementsAre(AnimatorStateProgress::Began, AnimatorStateProgress::Ended));
	EXPECT_THAT(poses, ElementsAre(ActualHumanPosition::MovingToProne, ActualHumanPosition::LieProne));
}

TEST_F(LeaperTest, ScreamsAndVomitsOnlyWithAnActiveBrain)
{
	const engine::SceneObject& scream = engine::FindComponents<engine::Light>(true).front()->Holder();
	const engine::SceneObject& stream = engine::FindComponents<AbilityVomitEnemyMouth>(true).front()->Holder();
	const auto attack = [&] {
		Animation().PartAttackShoot()->OnSpitStateChanged(AnimatorStateProgress::InProgress);
		Animation().PartAttackMelee()->OnAttackTypeChanged(EnemyDefs::AttackSide::Center,
		                                                   EnemyDefs::AttackPower::Vomit);
	};
	BasicBrain& mind = *m_Leaper->GetComponent<EnemyInitializer>()->Brain();
	mind.SetIsActive(false);
	attack();
	EXPECT_FALSE(scream.IsActive());
	EXPECT_FALSE(stream.IsActive());
	mind.SetIsActive(true);
	Animation().PartAttackMelee()->OnAttackTypeChanged(EnemyDefs::AttackSide::Left, EnemyDefs::AttackPower::Vomit);
	EXPECT_FALSE(stream.IsActive());
	attack();
	EXPECT_TRUE(scream.IsActive());
	RunSeconds(0.2);
	EXPECT_TRUE(stream.IsActive());
	EXPECT_EQ(stream.Position(), m_Leaper->Find("Head")->Position());
	RunSeconds(4.0);
	EXPECT_FALSE(stream.IsActive());
}
