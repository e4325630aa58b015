#pragma once

#include "game/defs/items/Rarity.h"

#include <string_view>
#include <vector>

// Stands in for backend data that never arrived. The tables are made like those of the title data.
namespace PfGameDataOffline
{

// `None` for what the table lacks.
Rarity GetRarity(std::string_view inName);

const std::vector<std::vector<int>>& RankIdBotsLevel();
const std::vector<std::vector<int>>& ACVBotsLevel();
const std::vector<std::vector<float>>& BotsBoost();

} // namespace PfGameDataOffline
