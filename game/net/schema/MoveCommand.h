#pragma once

// What table/MoveCommand.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/MoveCommand.inc"
#include "game/net/schema/table/ClearWords.inc"
