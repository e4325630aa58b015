#pragma once

#include "engine/maths/Shapes.h"

#include <string>

class WeaponItem;

// Formats the ammo counts of a weapon for the HUD.
namespace AmmunitionTexts
{

// Whether the item has no ammo display: masks, throwables and items that are no weapons.
bool IsSpecial(const WeaponItem& inWeapon);
// Returns white, yellow or red, depending on all rounds that are left. Returns white without a weapon.
engine::Color Color(const WeaponItem* inWeapon);
// Three digits, with half transparent leading zeros.
std::string Magazine(int inCount, const engine::Color& inColor);
// Returns the infinity sign for sidearms and other weapons with unlimited ammo.
std::string Reserve(const WeaponItem& inWeapon);
// At least three digits.
std::string ThreeDigits(int inCount);

} // namespace AmmunitionTexts
