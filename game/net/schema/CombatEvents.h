#pragma once

// What table/CombatEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/CombatEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
