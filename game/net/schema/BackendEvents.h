#pragma once

// The classes of table/BackendEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/BackendEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
