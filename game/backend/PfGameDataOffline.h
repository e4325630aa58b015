#pragma once

#include "game/backend/Rarity.h"

#include <string_view>

// Stands in for backend data that never arrived.
namespace PfGameDataOffline
{

// `None` for what the table lacks.
Rarity GetRarity(std::string_view inName);

} // namespace PfGameDataOffline
