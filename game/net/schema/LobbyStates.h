#pragma once

// The classes of table/LobbyStates.inc.

// clang-format off
#include "game/net/schema/table/DeclareTypes.inc"
#include "game/net/schema/table/LobbyStates.inc"
#include "game/net/schema/table/ClearWords.inc"
