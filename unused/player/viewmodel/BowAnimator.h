#pragma once

#include "game/player/viewmodel/WeaponAnimators.h"

// Draws a bow for as long as the player holds the button.
class BowAnimator final : public FirearmWeaponAnimator
{
public:
	engine::Event<Progress> OnBeginBowInStateChanged;
	engine::Event<Progress> OnAimStateChanged;

	static void Describe(engine::TypeDescription& outType) { FirearmWeaponAnimator::Describe(outType); }

protected:
	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;
};
