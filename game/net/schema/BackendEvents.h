#pragma once

// What table/BackendEvents.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/BackendEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
