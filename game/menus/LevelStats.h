#pragma once

#include "game/backend/Rarity.h"

// What an item's level does. Without the backend's figures everything keeps its base value.
class LevelStats
{
public:
	// The level, raised by how rare the item is.
	static int GetPowerLevel(int inLevel, Rarity) { return inLevel; }
};
