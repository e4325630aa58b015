#pragma once

#include "game/characters/moves/PartMovement.h"

// Adds leaning out of cover, and events for crouching down and standing up.
class SoldierPartMovement final : public PartMovement
{
public:
	engine::Event<EnemyDefs::LeanPose, ReactionDefs::AnimatorStateProgress> OnLeanStateChanged;
	engine::Event<bool, ReactionDefs::AnimatorStateProgress> OnCrouchStateChanged; // true: down

	using PartMovement::PartMovement;

	EnemyDefs::LeanPose LeanPose() const { return m_LeanPose; }
	void SetLeanPose(EnemyDefs::LeanPose inValue);

	void OnPartEnabled() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

private:
	EnemyDefs::LeanPose m_LeanPose = EnemyDefs::LeanPose::None;
};
