#pragma once

#include "game/defs/items/Rarity.h"

#include <string_view>
#include <vector>

// Offline defaults for data that the backend has not delivered. The tables have the format of the title data.
namespace PfGameDataOffline
{

// Returns `None` for unknown names.
Rarity GetRarity(std::string_view inName);

const std::vector<std::vector<int>>& RankIdBotsLevel();
const std::vector<std::vector<int>>& ACVBotsLevel();
const std::vector<std::vector<float>>& BotsBoost();

} // namespace PfGameDataOffline
