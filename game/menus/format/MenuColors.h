#pragma once

#include "engine/maths/Shapes.h"
#include "game/defs/items/Rarity.h"

// The colours of ranks and rarities.
namespace NewMenus::Utils
{

engine::Color GetRarityColor(Rarity inRarity);
// The same for words on dark panels, where the colour itself would be hard to read.
engine::Color GetRarityTextColor(Rarity inRarity);
// Half white for a rank that does not exist.
engine::Color GetRankColor(int inRankId);
engine::Color StrGetRankColor(int inCategory);
// Of a rank's name on the menus' dark panels, where the darker ones could not be read.
engine::Color StrGetRankTextColor(int inCategory);

} // namespace NewMenus::Utils
