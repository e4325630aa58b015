/*
 * Animates the change of stars on a rank emblem. ShowStars walks from the old star count to the
 * new one. For each star it plays an effect, waits, swaps the picture and waits again, about 0.8
 * seconds in all. Equal counts show nothing.
 */
#include "game/hud/results/UiRankStarsHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/status/ScreenEffect.h"

namespace
{

const engine::Registration<UiRankStarsHUD> UI_RANK_STARS_HUD_REGISTRATION("UiRankStarsHUD");

constexpr double SECONDS_BEFORE_STAR = 0.3;
constexpr double SECONDS_AFTER_STAR = 0.5;

} // namespace

void UiRankStarsHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RankEmblem", &UiRankStarsHUD::RankEmblem);
	outType.Field("m_RankIcon", &UiRankStarsHUD::RankIcon);
	outType.Field("m_RankCategory", &UiRankStarsHUD::RankCategory);
	outType.Field("m_DivisionNumb", &UiRankStarsHUD::DivisionNumb);
	outType.Field("m_EliteElements", &UiRankStarsHUD::EliteElements);
	outType.Field("m_ElitePosition", &UiRankStarsHUD::ElitePosition);
	outType.Field("m_Particles", &UiRankStarsHUD::Particles);
	outType.Field("m_PromotionParticle", &UiRankStarsHUD::PromotionParticle);
	outType.Field("m_DemotionParticle", &UiRankStarsHUD::DemotionParticle);
	outType.Field("m_RankStars", &UiRankStarsHUD::RankStars);
	outType.Field("m_RankStarsAdd", &UiRankStarsHUD::m_RankStarsAdd);
	outType.Field("m_RankStarsSubstract", &UiRankStarsHUD::m_RankStarsSubstract);
	outType.Field("m_BannerImage", &UiRankStarsHUD::BannerImage);
	outType.Field("m_StarEmpty", &UiRankStarsHUD::m_StarEmpty);
	outType.Field("m_StarFull", &UiRankStarsHUD::m_StarFull);
}

engine::Task UiRankStarsHUD::ShowStars(int inCategory, int inTotalStars, int inStars, int inOldStars)
{
	// Leaving before SlotsFor means that no star layout is looked up for the elite category.
	if (inCategory == RankStanding::ELITE)
	{
		co_return;
	}
	const std::vector<int>& slots = SlotsFor(inTotalStars);
	const bool isGaining = inStars > inOldStars;
	for (int stars = inOldStars; stars != inStars; stars += isGaining ? 1 : -1)
	{
		// A gain fills the slot after the current stars, a loss empties the last one. Going from 1
		// to 3 uses entries 1 and 2 of slots, going from 3 to 1 uses 2 and then 1. An entry
		// outside the list makes at() throw.
		const int slot = slots.at(static_cast<std::size_t>(isGaining ? stars : stars - 1));
		(isGaining ? m_RankStarsAdd : m_RankStarsSubstract)[static_cast<std::size_t>(slot)]->Play();
		co_await engine::Seconds(SECONDS_BEFORE_STAR);
		SetStar(slot, isGaining);
		co_await engine::Seconds(SECONDS_AFTER_STAR);
	}
}
