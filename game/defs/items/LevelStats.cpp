#include "game/defs/items/LevelStats.h"

#include "engine/core/Log.h"

#include <string>
#include <utility>

std::vector<Rarity> LevelStats::GetRarityList(int inReferenceLevel)
{
	// From how many levels on.
	static constexpr std::pair<Rarity, int> OFFSETS[] = {
	    {Rarity::Standard, 0}, {Rarity::Rare, 2}, {Rarity::Epic, 7}, {Rarity::Legendary, 13}};
	std::vector<Rarity> rarities;
	for (const auto& [rarity, offset] : OFFSETS)
	{
		if (offset < inReferenceLevel)
		{
			rarities.push_back(rarity);
		}
	}
	if (rarities.empty())
	{
		engine::Log::Error("Unable to compile valid Rarity list for reference level == " +
		                   std::to_string(inReferenceLevel));
		rarities.push_back(Rarity::Standard);
	}
	return rarities;
}
