#pragma once

#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"

namespace PlayerDefs
{

// Returns the index of the player icon that shows this character as it looks in a match. Bots use it there, because
// their icon from the lobby belongs to the other side once the teams swap sides.
int GetPortrait(PlayerCharacter inCharacter, MaskDefs::MaskID inMask);

} // namespace PlayerDefs
