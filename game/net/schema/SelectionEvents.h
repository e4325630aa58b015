#pragma once

// The classes of table/SelectionEvents.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/SelectionEvents.inc"
#include "game/net/schema/table/ClearWords.inc"
