#pragma once

// The classes of table/ProjectileStates.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/ProjectileStates.inc"
#include "game/net/schema/table/ClearWords.inc"
