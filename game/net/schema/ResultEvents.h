#pragma once

// The classes of table/ResultEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/ResultEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
