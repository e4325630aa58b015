#pragma once

// What table/ResultEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/ResultEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
