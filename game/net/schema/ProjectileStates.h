#pragma once

// What table/ProjectileStates.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/ProjectileStates.inc"
#include "game/net/schema/table/ClearWords.inc"
