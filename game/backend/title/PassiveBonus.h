#pragma once

#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/items/ArmorDefs.h"

// How much better than others a character of that level does what he is good at, as a share.
float PassiveBonus(PlayerDefs::PlayerCharacter inCharacter, int inLevel, PassiveAbilityType inType);

// What an armour of that level takes on such a character.
float WornArmour(PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel, ArmorDefs::ArmorID inArmor,
                 int inArmorLevel);
