#pragma once

#include "engine/core/EnumNames.h"

// The ammunition of a weapon; `None` means that it needs none.
enum class AmmoBaseType : int
{
	None = 0,
	Pistol45 = 1,
	Pistol9 = 2,
	Rifle556 = 3,
	Rifle762 = 4,
	Shotgun12 = 5,
	Revolver38 = 6,
	Revolver44 = 7,
	Explosive = 8,
	Paralyser = 9,
	MaxAmmoCounter = 10
};

// What an upgrade changes.
enum class WeaponUpgradeEffect : int
{
	None = 0,
	Accuracy = 1,
	Damage = 2,
	Magazine = 3,
	RateOfFire = 4,
	Silencer = 5,
	ReloadSpeed = 6
};

// Slot of an upgrade on a weapon. The names are keys in saved weapons.
enum class WeaponUpgradeSlot : int
{
	Skin = 0,
	Barrel = 1,
	BarrelExt = 2,
	Boost = 3,
	Custom = 4,
	Gadget = 5,
	Magazine = 6,
	Sight = 7,
	Stock = 8,
	MaxValidCount = 9, // number of slots
	Undefined = 999
};

template <>
struct engine::EnumRange<WeaponUpgradeSlot>
{
	static constexpr int MIN = 0;
	static constexpr int MAX = 999;
};
