#pragma once

#include "engine/core/Subscriptions.h"
#include "game/characters/animation/PartBase.h"
#include "game/core/maths/Springs.h"
#include "game/defs/characters/EnemyDefs.h"

// Locomotion: walking, running, turning, crouching and lying down. This part only animates; the character's controller
// moves the character and sets the speed.
class PartMovement : public PartBase
{
public:
	// Abilities of the human and its animator, set in the template.
	struct Movement
	{
		bool m_HasLocomotion = false;
		bool m_HasLocomotionInjury = false;
		bool m_CanStand = true; // can get up from the ground
		bool m_CanTurn = false; // on the spot
		bool m_CanCrouch = false;
		bool m_CanLieProne = true;
		bool m_CanRagdoll = true;
		// Acceleration of the animation towards the character's speed.
		float m_SpeedSpringAccelerationWalk = 3.0f;
		float m_SpeedSpringAccelerationRun = 8.0f;
		float m_DirectionSpringAccelerationWalk = 3.0f;
		float m_DirectionSpringAccelerationRun = 8.0f;
		float m_AnimationSpeedMultiplier = 1.0f;
		bool m_CanSetRelativeHP = false;

		static void Describe(engine::RecordDescription<Movement>& outRecord);
	};

	static constexpr float WALK_TO_RUN_SPEED = 4.0f;

	engine::Event<ReactionDefs::AnimatorStateProgress, EnemyDefs::ActualHumanPosition> OnChangingPose;
	engine::Event<float> OnAnimatorStepEvent; // how hard the foot hit the ground
	engine::Event<ReactionDefs::AnimatorStateProgress> OnLocomotionStateChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnRagdollStateChanged;

	PartMovement(const Movement& inMovement, HumanAnimator& inHumanAnimator);

	// Metres per second forwards, and to the right. Very low speeds count as 0.
	void SetSpeed(float inValue);
	void SetDirection(float inValue);
	static float ClampValue(float inValue, float inLowLimit);
	void SetIsTurning(bool inValue);
	bool IsMoving() const { return m_IsMoving; }
	void SetIsMoving(bool inValue);
	bool IsCrouching() const { return m_IsCrouching; }
	void SetIsCrouching(bool inValue);
	EnemyDefs::ActualHumanPosition Pose() const { return m_Pose; }
	void SetPose(EnemyDefs::ActualHumanPosition inValue);
	void SetHumanMoveSpeed(EnemyDefs::ActualHumanMoveSpeed inValue);
	// Prevents running for half a second.
	void ForceWalk();

	void FirePoseEvent(ReactionDefs::AnimatorStateProgress inProgress, EnemyDefs::ActualHumanPosition inPose);
	void FireOnStepEvent(float inPower) { OnAnimatorStepEvent(inPower); }
	void FireStartRagdollEvent(ReactionDefs::AnimatorStateProgress inProgress);
	void FireEndRagdollEvent(ReactionDefs::AnimatorStateProgress inProgress);

	void OnPartCreated(engine::Animator& inAnimator) override;
	void OnPartEnabled() override;
	void OnPartDisabled() override;
	void OnPartUpdate() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

private:
	void HandleSpeedChanged(float inValue);
	void HandleDirectionChanged(float inValue);

	const Movement& m_Movement;
	bool m_IsMoving = false;
	bool m_IsCrouching = false;
	bool m_HasTurning = false;
	double m_HoldRunTimestamp = 0.0;
	double m_BlockRunTimestamp = 0.0;
	Springs::Linear::FloatSpring m_SpeedSpring;
	Springs::Linear::FloatSpring m_DirectionSpring;
	engine::Subscriptions m_Subscriptions; // while enabled
	EnemyDefs::ActualHumanPosition m_Pose = EnemyDefs::ActualHumanPosition::Standing;
};
