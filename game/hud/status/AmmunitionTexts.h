#pragma once

#include "engine/maths/Shapes.h"

#include <string>

class WeaponItem;

// How the rounds of a weapon are written on the screen.
namespace AmmunitionTexts
{

// Masks, throwables and whatever is no weapon keep their rounds to themselves.
bool IsSpecial(const WeaponItem& inWeapon);
// White, yellow or red by all that is left; white without a weapon.
engine::Color Color(const WeaponItem* inWeapon);
// Three digits, the leading zeros at half of the colour's strength.
std::string Magazine(int inCount, const engine::Color& inColor);
// Sidearms never run out.
std::string Reserve(const WeaponItem& inWeapon);
// Three digits at least.
std::string ThreeDigits(int inCount);

} // namespace AmmunitionTexts
