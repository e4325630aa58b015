#pragma once

// The classes of table/CombatEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/CombatEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
