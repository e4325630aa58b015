#pragma once

#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"

namespace PlayerDefs
{

// The number of the player's picture that shows this character as he is seen in a match. Bots have this one there:
// theirs from the lobby belongs to the other side as soon as the sides change.
int GetPortrait(PlayerCharacter inCharacter, MaskDefs::MaskID inMask);

} // namespace PlayerDefs
