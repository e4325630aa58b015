#pragma once

#include "game/defs/items/Rarity.h"

#include <vector>

// What an item's level does. Without the backend's figures everything keeps its base value.
class LevelStats
{
public:
	static float GetHp(int, Rarity) { return 200.0f; }
	static float GetWeaponDmg(int, int inDamageBase, Rarity) { return static_cast<float>(inDamageBase); }
	static float GetArmour(int, int inArmourBase, Rarity) { return static_cast<float>(inArmourBase); }
	// What a passive ability does, of the most that it can.
	static float GetAbilPref(int, float inMaximum, Rarity) { return inMaximum; }
	// The level, raised by how rare the item is.
	static int GetPowerLevel(int inLevel, Rarity) { return inLevel; }

	// The rarer, the fewer levels; still fewer in competitions.
	static int CheckAndGetMaxLevel(int inLevel, Rarity) { return inLevel; }
	static int CheckAndGetCompetitionLevel(int inLevel, Rarity) { return inLevel; }
	// What bots may have among players of that level; never nothing.
	static std::vector<Rarity> GetRarityList(int inReferenceLevel);
};
