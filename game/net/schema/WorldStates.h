#pragma once

// What table/WorldStates.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/WorldStates.inc"
#include "game/net/schema/table/ClearWords.inc"
