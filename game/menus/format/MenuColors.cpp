#include "game/menus/format/MenuColors.h"

#include "game/defs/match/GlobalStrings.h"

#include <iterator>

namespace NewMenus::Utils
{

namespace
{

// Ranks up to LastRank, from the end of the previous category.
struct RankColors
{
	int LastRank;
	engine::Color Color;
};
constexpr RankColors RANK_COLORS[] = {
    {2, GlobalStrings::BronzeRankingColor}, {6, GlobalStrings::SilverRankingColor},
    {11, GlobalStrings::GoldRankingColor},  {16, GlobalStrings::PlatinumRankingColor},
    {17, GlobalStrings::EliteRankingColor},
};

engine::Color Lighten(const engine::Color& inColor)
{
	constexpr float MIN_BRIGHTNESS = 0.57f;
	const float brightness = 0.3f * inColor.R + 0.59f * inColor.G + 0.11f * inColor.B;
	if (brightness >= MIN_BRIGHTNESS)
	{
		return inColor;
	}
	const float white = (MIN_BRIGHTNESS - brightness) / (1.0f - brightness);
	const auto lift = [white](float inPart) { return inPart + (1.0f - inPart) * white; };
	return {lift(inColor.R), lift(inColor.G), lift(inColor.B), inColor.A};
}

} // namespace

engine::Color GetRarityColor(Rarity inRarity)
{
	return inRarity == Rarity::Rare        ? GlobalStrings::RarityColorRare
	       : inRarity == Rarity::Epic      ? GlobalStrings::RarityColorEpic
	       : inRarity == Rarity::Legendary ? GlobalStrings::RarityColorLegendary
	                                       : GlobalStrings::RarityColorCommon;
}

engine::Color GetRarityTextColor(Rarity inRarity)
{
	constexpr float WHITE_SHARE = 0.35f;
	return Lerp(GetRarityColor(inRarity), engine::Color(), WHITE_SHARE);
}

engine::Color GetRankColor(int inRankId)
{
	for (const RankColors& entry : RANK_COLORS)
	{
		if (inRankId >= 0 && inRankId <= entry.LastRank)
		{
			return entry.Color;
		}
	}
	return GlobalStrings::DefaultWhite;
}

engine::Color StrGetRankColor(int inCategory)
{
	const bool isKnown = inCategory >= 0 && inCategory < static_cast<int>(std::size(RANK_COLORS));
	return RANK_COLORS[isKnown ? inCategory : 0].Color;
}

engine::Color StrGetRankTextColor(int inCategory)
{
	return Lighten(StrGetRankColor(inCategory));
}

engine::Color GetRankTextColor(int inRankId)
{
	return Lighten(GetRankColor(inRankId));
}

} // namespace NewMenus::Utils
