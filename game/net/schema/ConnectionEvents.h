#pragma once

// What table/ConnectionEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/ConnectionEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
