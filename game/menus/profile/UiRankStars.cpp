#include "game/menus/profile/UiRankStars.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "game/menus/format/GlobalAssets.h"

#include <algorithm>
#include <iterator>

namespace
{

const engine::Registration<UiRankStars> RANK_STARS("UiRankStars");

} // namespace

void UiRankStars::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("CircleBg", &UiRankStars::CircleBg);
	outType.Field("RankStars", &UiRankStars::RankStars);
	outType.Field("BannerImage", &UiRankStars::BannerImage);
}

const std::vector<int>& UiRankStars::SlotsFor(int inTotalStars)
{
	constexpr int LEAST = 3;
	static const std::vector<int> SLOTS[] = {
	    {2, 3, 4}, {0, 2, 4, 6}, {0, 2, 3, 4, 6}, {0, 1, 2, 4, 5, 6}, {0, 1, 2, 3, 4, 5, 6}};
	const int index = std::clamp(inTotalStars - LEAST, 0, static_cast<int>(std::size(SLOTS)) - 1);
	return SLOTS[index];
}

void UiRankStars::SetRank(const RankStanding& inStanding)
{
	SetRank(inStanding.Category, inStanding.TotalStars, inStanding.Stars, inStanding.Division, inStanding.State);
}

void UiRankStars::SetRank(int inCategory, int inTotalStars, int inStars, int inDivision, RankUpgradeState inState)
{
	ShowRank(inCategory, inDivision, m_Priority);
	ShowEffect(inCategory, inState);
	const bool isElite = inCategory == RankStanding::ELITE;
	BannerImage->SetActive(!isElite);
	if (isElite)
	{
		return;
	}
	for (const engine::Ref<engine::Image>& star : RankStars)
	{
		star->Holder().SetActive(false);
	}
	int star = 0;
	for (const int slot : SlotsFor(inTotalStars))
	{
		RankStars.at(static_cast<std::size_t>(slot))->Holder().SetActive(true);
		SetStar(slot, star++ < inStars);
	}
}

void UiRankStars::SetEndRank(int inCategory, int inDivision)
{
	ShowRank(inCategory, inDivision, AssetBundlePriority::PlayerFPV);
}

void UiRankStars::SetStar(int inSlot, bool inIsFull)
{
	engine::Image& star = *RankStars.at(static_cast<std::size_t>(inSlot));
	star.SetSprite(StarPicture(inIsFull));
	star.SetColor(GlobalAssets::GetStarColor(inIsFull));
}

std::shared_ptr<engine::Sprite> UiRankStars::StarPicture(bool inIsFull) const
{
	const GlobalAssets* assets = GlobalAssets::Instance();
	return assets != nullptr ? assets->GetStar(inIsFull) : nullptr;
}
