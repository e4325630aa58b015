#pragma once

#include "engine/maths/Shapes.h"
#include "game/defs/items/Rarity.h"

// The colours of ranks and rarities.
namespace NewMenus::Utils
{

engine::Color GetRarityColor(Rarity inRarity);
// Lighter, for text on dark panels.
engine::Color GetRarityTextColor(Rarity inRarity);
// Returns half-transparent white for an unknown rank.
engine::Color GetRankColor(int inRankId);
engine::Color StrGetRankColor(int inCategory);
// Lightened where needed, for rank names on dark panels.
engine::Color StrGetRankTextColor(int inCategory);
engine::Color GetRankTextColor(int inRankId);

} // namespace NewMenus::Utils
