#pragma once

// The classes of table/MoveCommand.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/MoveCommand.inc"
#include "game/net/schema/table/ClearWords.inc"
