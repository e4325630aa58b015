#pragma once

#include "game/defs/weapons/WeaponDefs.h"

#include <vector>

// Implemented by the triggers and respawners of a spawning manager, to tell `ArmoryManager` which weapons to preload.
class IWeaponPreloadSource
{
public:
	virtual ~IWeaponPreloadSource() = default;

	// One list for each fight, with the weapons of all bots that can appear at the same time.
	virtual std::vector<std::vector<WeaponDefs::WeaponID>> WeaponsToPreload() const = 0;
};
