#pragma once

#include "game/defs/weapons/WeaponDefs.h"

#include <vector>

// What a spawning manager's triggers and respawners tell the armoury.
class IWeaponPreloadSource
{
public:
	virtual ~IWeaponPreloadSource() = default;

	// The weapons of those who can come at once, one list for each such fight.
	virtual std::vector<std::vector<WeaponDefs::WeaponID>> WeaponsToPreload() const = 0;
};
