#pragma once

// What table/SelectionEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/SelectionEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
