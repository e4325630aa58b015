/*
 * Merges the animator's jump states into one jump with a single start and a single end. The
 * callbacks set up in GetAnimatorCallbackConfiguration lead to HandleJumpState, which raises the
 * start once, and m_IsJumping then swallows later jump states. The end comes from PartMovement's
 * locomotion event, so the movement part must exist before this part is enabled or disabled.
 */
#include "game/characters/moves/PartJump.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

using ReactionDefs::AnimatorStateProgress;
namespace ParametersID = EnemyDefs::ParametersID;
namespace StatesID = EnemyDefs::StatesID;

void PartJump::JumpData::Describe(engine::RecordDescription<JumpData>& outRecord)
{
	outRecord.Field("m_CanJumpStandart", &JumpData::m_CanJumpStandart);
	outRecord.Field("m_CanJumpToProne", &JumpData::m_CanJumpToProne);
	outRecord.Field("m_CanJumpFar", &JumpData::m_CanJumpFar);
}

void PartJump::SetJumpAttack(bool inValue)
{
	// Rolled before the attack flag is written, so a fresh value is in place when the flag goes
	// up. It is rolled for false too.
	SetParameter(ParametersID::ID_RANDOM_ATTACK, engine::Random::Range(0.0f, 1.0f));
	SetParameter(ParametersID::ID_ATTACK, inValue);
}

float PartJump::JumpingSpeed() const
{
	return m_Animator ? m_Animator->GetFloat(ParametersID::ID_JUMPING_SPEED) : 0.0f;
}

void PartJump::OnPartEnabled()
{
	m_HumanAnimator.PartMovement()->OnLocomotionStateChanged.Add(this, &PartJump::HandleLocomotion);
}

void PartJump::OnPartDisabled()
{
	m_HumanAnimator.PartMovement()->OnLocomotionStateChanged.Remove({this, &PartJump::HandleLocomotion});
}

void PartJump::HandleJumpState(AnimatorStateProgress inProgress)
{
	// The end of a jump state is ignored, because another jump state may follow. Near jump, then
	// far jump: the second Began finds m_IsJumping set and raises nothing.
	if (inProgress == AnimatorStateProgress::Began && !m_IsJumping)
	{
		m_IsJumping = true;
		FireJumpStateChangedEvent(AnimatorStateProgress::Began);
	}
}

void PartJump::HandleLocomotion(AnimatorStateProgress inProgress)
{
	if (inProgress == AnimatorStateProgress::Began)
	{
		// PartMovement reports locomotion only for humans with m_HasLocomotion or
		// m_HasLocomotionInjury. For others, a jump ends only by a direct call of this method.
		HandleTransitionFromJumpTree();
	}
}

void PartJump::HandleTransitionFromJumpTree()
{
	if (m_IsJumping)
	{
		// Cleared before the event, so a listener that calls back in here does not end the jump
		// twice.
		m_IsJumping = false;
		FireJumpStateChangedEvent(AnimatorStateProgress::Ended);
	}
}

void PartJump::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	if (m_JumpData.m_CanJumpStandart)
	{
		for (const int state : {StatesID::ID_JUMP_LEFT_NEAR, StatesID::ID_JUMP_LEFT_FAR, StatesID::ID_JUMP_RIGHT_NEAR,
		                        StatesID::ID_JUMP_RIGHT_FAR})
		{
			outCallbacks.Add(state, {this, &PartJump::HandleJumpState});
		}
	}
	if (m_JumpData.m_CanJumpToProne)
	{
		// This jump also changes the pose, so listeners of OnChangingPose get MovingToProne at its
		// start and LieProne afterwards.
		outCallbacks.Add(StatesID::ID_JUMP_TO_PRONE, [this](AnimatorStateProgress inProgress) {
			HandleJumpState(inProgress);
			m_HumanAnimator.PartMovement()->FirePoseEvent(inProgress, EnemyDefs::ActualHumanPosition::LieProne);
		});
	}
	if (m_JumpData.m_CanJumpFar)
	{
		outCallbacks.Add(StatesID::ID_JUMP_FAR, {this, &PartJump::HandleJumpState});
	}
}
