#pragma once

// What table/CharacterStates.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/CharacterStates.inc"
#include "game/net/schema/table/ClearWords.inc"
