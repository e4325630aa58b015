#pragma once

#include "game/defs/items/Rarity.h"

#include <string_view>
#include <utility>

// Stands in for backend data that never arrived.
namespace PfGameDataOffline
{

// `None` for what the table lacks.
Rarity GetRarity(std::string_view inName);

// The lowest and the highest, by rank in regular matches and by victories in all others.
std::pair<int, int> GetBotLevels(int inReferenceLevel);
float GetBotsBoost(int inVictories);

} // namespace PfGameDataOffline
