#pragma once

#include "engine/core/Subscriptions.h"
#include "game/characters/animation/PartBase.h"
#include "game/core/maths/Springs.h"
#include "game/defs/characters/EnemyDefs.h"

// Melee attacks: starts them, and reports when they begin, end and hit.
class PartAttackMelee final : public PartBase
{
public:
	struct AttackMeleeData
	{
		bool m_CanAttack = true;
		bool m_CanRandomizeAttacks = true;
		bool m_CanAttackDown = false;
		bool m_CanKick = true;
		bool m_CanScream = false;
		bool m_CanVomit = false;

		static void Describe(engine::RecordDescription<AttackMeleeData>& outRecord);
	};

	enum class SpecialAttackEvents
	{
		GroundSlam = 1,
		ForwardWave = 2,
		GroundSlamWithProjectile = 3
	};

	engine::Event<EnemyDefs::AttackPower, ReactionDefs::AnimatorStateProgress> OnAttackStateChanged;
	// Raised for every attack of a combo.
	engine::Event<EnemyDefs::AttackSide, EnemyDefs::AttackPower> OnAttackTypeChanged;
	engine::Event<float, ReactionDefs::AnimatorStateProgress> OnSpecialAttackChanged; // damage multiplier
	engine::Event<SpecialAttackEvents> OnSpecialAttackEvent;
	engine::Event<float, ReactionDefs::AnimatorStateProgress> OnTryChargedHitChanged; // damage
	engine::Event<float, float, float> OnTryAOEHitChanged;                            // damage, radius, force
	engine::Event<float, bool, float> OnTryRegularHitChanged; // damage, whether it pushes, height above the hips

	PartAttackMelee(const AttackMeleeData& inData, HumanAnimator& inHumanAnimator);

	// Whether an attack is in progress, not whether one is wanted.
	bool Attack() const { return m_IsAttackingMelee; }
	void SetAttack(bool inValue);
	void SetAttackSide(EnemyDefs::AttackSide inValue);
	void SetAttackPower(EnemyDefs::AttackPower inValue);
	void SetTargetDistance(float inValue);
	// Selects the variant of the attack animation.
	void SetRandomAttack(float inValue);

	// Called by animation clips.
	void HandleAttackFinished();
	void HandleTryChargedHit(float inDamage, ReactionDefs::AnimatorStateProgress inProgress);
	void HandleTryRegularHit(float inDamage, bool inIsPush, float inHeight);
	void HandleTryAOEHit(float inDamage, float inRadius, float inForce);

	void OnPartEnabled() override;
	void OnPartDisabled() override;
	void OnPartUpdate() override;
	void Randomize() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

private:
	void HandleLocomotion(ReactionDefs::AnimatorStateProgress inProgress);
	void HandleAttackBegan(EnemyDefs::AttackSide inSide, EnemyDefs::AttackPower inPower);

	bool m_IsAttackingMelee = false;
	const AttackMeleeData& m_AttackMeleeData;
	Springs::Linear::FloatSpring m_RandomAttackSpring{1.0f, 0.0f, 0.0f, 0.01f};
	engine::Subscriptions m_Subscriptions; // while enabled
};
