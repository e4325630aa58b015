#pragma once

// What table/LobbyStates.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/LobbyStates.inc"
#include "game/net/schema/table/ClearWords.inc"
