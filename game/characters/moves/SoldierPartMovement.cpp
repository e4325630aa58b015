/*
 * Adds leaning and crouching for soldiers to the common locomotion. Tables link each animator
 * state to the pose it stands for, and GetAnimatorCallbackConfiguration registers those that fit
 * the soldier's weapons. When such a state makes progress, its callback raises the lean or crouch
 * event with the pose from the table. SetLeanPose works in the other direction and asks the
 * animator for a lean.
 */
#include "game/characters/moves/SoldierPartMovement.h"

#include "game/characters/animation/HumanAnimator.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

using EnemyDefs::LeanPose;
using ReactionDefs::AnimatorStateProgress;
namespace StatesID = EnemyDefs::StatesID;

namespace
{

struct LeanState
{
	int State;
	LeanPose Pose;
};
// The states that lead back from a lean carry None, the pose in which they end.
constexpr LeanState BIG_LEANS[] = {
    {StatesID::ID_LEAN_LEFT_BIG1, LeanPose::Left},   {StatesID::ID_LEAN_LEFT_BIG2, LeanPose::Left},
    {StatesID::ID_LEAN_RIGHT_BIG1, LeanPose::Right}, {StatesID::ID_LEAN_RIGHT_BIG2, LeanPose::Right},
    {StatesID::ID_LEAN_BACK_BIG_L1, LeanPose::None}, {StatesID::ID_LEAN_BACK_BIG_L2, LeanPose::None},
    {StatesID::ID_LEAN_BACK_BIG_R1, LeanPose::None}, {StatesID::ID_LEAN_BACK_BIG_R2, LeanPose::None},
};
constexpr LeanState SMALL_LEANS[] = {
    {StatesID::ID_LEAN_LEFT_SMALL, LeanPose::Left},
    {StatesID::ID_LEAN_RIGHT_SMALL, LeanPose::Right},
    {StatesID::ID_LEAN_BACK_SMALL_L1, LeanPose::None},
    {StatesID::ID_LEAN_BACK_SMALL_R1, LeanPose::None},
};

struct CrouchState
{
	// IsDown is the direction of the movement: true on the way into the crouch, false on the way
	// up.
	int State;
	bool IsDown;
};
constexpr CrouchState BIG_CROUCHES[] = {
    {StatesID::ID_MOVE_TO_CROUCH_BIG1, true},
    {StatesID::ID_MOVE_TO_CROUCH_BIG2, true},
    {StatesID::ID_MOVE_TO_STAND_BIG1, false},
    {StatesID::ID_MOVE_TO_STAND_BIG2, false},
};
constexpr CrouchState SMALL_CROUCHES[] = {
    {StatesID::ID_MOVE_TO_CROUCH_SMALL, true},
    {StatesID::ID_MOVE_TO_STAND_SMALL, false},
};

} // namespace

void SoldierPartMovement::SetLeanPose(EnemyDefs::LeanPose inValue)
{
	SetParameter(EnemyDefs::ParametersID::ID_LEAN_POSE, static_cast<int>(inValue));
	m_LeanPose = inValue;
}

void SoldierPartMovement::OnPartEnabled()
{
	PartMovement::OnPartEnabled();
	// Tells listeners that the soldier is upright and not leaning, so nothing from an earlier use
	// lingers with them.
	OnLeanStateChanged(LeanPose::None, AnimatorStateProgress::Ended);
	OnCrouchStateChanged(false, AnimatorStateProgress::Ended);
	SetLeanPose(LeanPose::None);
}

void SoldierPartMovement::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	PartMovement::GetAnimatorCallbackConfiguration(outCallbacks);
	const PartAttackShoot::AttackShootData& data = m_HumanAnimator.AttackShootData();
	const auto addStates = [&](const auto& inLeans, const auto& inCrouches) {
		for (const LeanState& lean : inLeans)
		{
			// Leaning depends on the shooting data, while the crouch states are registered
			// regardless of it.
			if (data.m_CanLean)
			{
				// The pose is copied into the callback, which outlives this loop.
				outCallbacks.Add(lean.State, [this, pose = lean.Pose](AnimatorStateProgress inProgress) {
					OnLeanStateChanged(pose, inProgress);
				});
			}
		}
		for (const CrouchState& crouch : inCrouches)
		{
			outCallbacks.Add(crouch.State, [this, isDown = crouch.IsDown](AnimatorStateProgress inProgress) {
				OnCrouchStateChanged(isDown, inProgress);
			});
		}
	};
	if (data.HasBigWeapon())
	{
		addStates(BIG_LEANS, BIG_CROUCHES);
	}
	// Not an alternative to the check above: a soldier with both kinds of weapon gets both sets of
	// states.
	if (data.HasSmallWeapon())
	{
		addStates(SMALL_LEANS, SMALL_CROUCHES);
	}
}
