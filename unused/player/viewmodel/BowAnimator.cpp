/*
 * Adds two states to the callbacks of the base animator and passes their progress on as events:
 * aiming in as the drawing of the bow, idle aiming as holding it.
 */
#include "unused/player/viewmodel/BowAnimator.h"

#include "engine/core/ComponentType.h"

namespace StatesID = PlayerAnimationDefs::StatesID;

namespace
{

const engine::Registration<BowAnimator> BOW_ANIMATOR_REGISTRATION("BowAnimator");

} // namespace

AnimatorCallbacks BowAnimator::GetAnimatorCallbackConfiguration()
{
	AnimatorCallbacks callbacks = FirearmWeaponAnimator::GetAnimatorCallbackConfiguration();
	callbacks.Add(StatesID::ID_AIM_IN, [this](Progress inProgress) { OnBeginBowInStateChanged(inProgress); });
	callbacks.Add(StatesID::ID_AIM_IDLE, [this](Progress inProgress) { OnAimStateChanged(inProgress); });
	return callbacks;
}
