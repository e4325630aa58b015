#pragma once

// The classes of table/CharacterStates.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/CharacterStates.inc"
#include "game/net/schema/table/ClearWords.inc"
