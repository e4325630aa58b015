#pragma once

// The classes of table/ConnectionEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/ConnectionEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
