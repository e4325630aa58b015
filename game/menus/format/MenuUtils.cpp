#include "game/menus/format/MenuUtils.h"

#include "game/core/text/TextBase.h"
#include "game/defs/match/ColorDefs.h"

namespace NewMenus::Utils
{

namespace
{

using ColorDefs::FromBytes;

struct RankColor
{
	int LastRank;
	engine::Color Color;
};

constexpr RankColor RANK_COLORS[] = {
    {2, FromBytes(255, 119, 91)},  // bronze
    {6, FromBytes(141, 200, 234)}, // silver
    {11, FromBytes(255, 152, 0)},  // gold
    {16, FromBytes(181, 30, 39)},  // platinum
    {17, FromBytes(253, 30, 255)}, // elite
};

} // namespace

std::string StrGetRankName(int inRankId)
{
	return TextLocalization::TextBase::GetRaw("Rank" + std::to_string(inRankId) + "_Name").value_or("");
}

engine::Color GetRankColor(int inRankId)
{
	for (const RankColor& entry : RANK_COLORS)
	{
		if (inRankId >= 0 && inRankId <= entry.LastRank)
		{
			return entry.Color;
		}
	}
	return {};
}

} // namespace NewMenus::Utils
