#pragma once

#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

// A character's bonus of that type at that level, as a fraction: 0.1 is 10%.
float PassiveBonus(PlayerDefs::PlayerCharacter inCharacter, int inLevel, PassiveAbilityType inType);

// The armour points of an armour of that level when this character wears it.
float WornArmour(PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel, ArmorDefs::ArmorID inArmor,
                 int inArmorLevel);

// The seconds in which this character reloads the weapon; 0 or less: as long as the animation.
float ReloadSeconds(PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel, WeaponDefs::WeaponID inWeapon);
