#pragma once

#include "game/defs/abilities/AbilityDefs.h"

// How much better than others a character of that level does what he is good at, as a share.
float PassiveBonus(PlayerDefs::PlayerCharacter inCharacter, int inLevel, PassiveAbilityType inType);
