#pragma once

#include "game/characters/animation/PartBase.h"

// Jump attacks. Consecutive jump states count as one jump; it ends when the human walks again.
class PartJump final : public PartBase
{
public:
	struct JumpData
	{
		bool m_CanJumpStandart = false;
		bool m_CanJumpToProne = false;
		bool m_CanJumpFar = false;

		static void Describe(engine::RecordDescription<JumpData>& outRecord);
	};

	engine::Event<ReactionDefs::AnimatorStateProgress> OnJumpStateChanged;

	PartJump(const JumpData& inData, HumanAnimator& inHumanAnimator) : PartBase(inHumanAnimator), m_JumpData(inData) {}

	// Forward speed in metres per second, from the animation clip.
	float JumpingSpeed() const;
	void HandleTransitionFromJumpTree();
	void FireJumpStateChangedEvent(ReactionDefs::AnimatorStateProgress inProgress) { OnJumpStateChanged(inProgress); }

	void OnPartEnabled() override;
	void OnPartDisabled() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

	// --- Not called yet ---
	void SetJumpAttack(bool inValue);

private:
	void HandleJumpState(ReactionDefs::AnimatorStateProgress inProgress);
	void HandleLocomotion(ReactionDefs::AnimatorStateProgress inProgress);

	bool m_IsJumping = false;
	const JumpData& m_JumpData;
};
