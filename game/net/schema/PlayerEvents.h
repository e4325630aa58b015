#pragma once

// The classes of table/PlayerEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/PlayerEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
