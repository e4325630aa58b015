#pragma once

// What table/LobbyState.inc lists, as classes.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/LobbyState.inc"
#include "game/net/schema/table/ClearWords.inc"
