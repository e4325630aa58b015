#pragma once

// The classes of table/WorldStates.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/WorldStates.inc"
#include "game/net/schema/table/ClearWords.inc"
