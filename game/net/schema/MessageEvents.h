#pragma once

// The classes of table/MessageEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/MessageEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
