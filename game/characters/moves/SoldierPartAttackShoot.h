#pragma once

#include "game/characters/moves/PartAttackShoot.h"

// How a soldier shoots and reloads.
class SoldierPartAttackShoot final : public PartAttackShoot
{
public:
	using PartAttackShoot::PartAttackShoot;

	void SetShoot(bool inValue) override;
	void SetWeaponID(WeaponDefs::WeaponID inValue) override;
	void SetAmmoFull(bool inValue) override;
	void SetShootBlind(bool inValue) override;
	void SetWeaponShootHandling(bool inValue) override;
	void SetReload(bool inValue);
	// Soldiers never raise the weapon to their eyes, whatever is asked.
	void SetAim(bool inValue);

	// How the weapon is held; like a rifle when the catalogue does not say.
	static WeaponDefs::WeaponTypeCategory GetWeaponCategory(WeaponDefs::WeaponID inWeapon);

	void OnPartEnabled() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;
};
