#pragma once

// What table/PlayerEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/PlayerEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
