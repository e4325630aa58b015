#pragma once

#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"

namespace PlayerDefs
{

// The number of the player's picture that shows this character as he is seen in a match. What a player has chosen for
// his account may belong to the other side.
int GetPortrait(PlayerCharacter inCharacter, MaskDefs::MaskID inMask);

} // namespace PlayerDefs
