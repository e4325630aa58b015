#pragma once

// What table/MessageEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/MessageEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
