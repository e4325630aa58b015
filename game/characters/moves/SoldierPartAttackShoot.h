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
	// Ignores its argument: soldiers never aim down sights.
	void SetAim(bool inValue);

	// Determines how the weapon is held. Returns `Rifle` and logs an error if the weapon has no category.
	static WeaponDefs::WeaponTypeCategory GetWeaponCategory(WeaponDefs::WeaponID inWeapon);

	void OnPartEnabled() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;
};
