#include "game/hud/results/UiRankStarsHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/menus/format/MenuUtils.h"

#include <algorithm>

namespace
{

const engine::Registration<UiRankStarsHUD> UI_RANK_STARS_HUD_REGISTRATION("UiRankStarsHUD");

constexpr int ELITE_CATEGORY = 4;
constexpr engine::Color FULL_STAR_COLOR{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color EMPTY_STAR_COLOR{0.0f, 0.0f, 0.0f, 1.0f};
constexpr double SECONDS_BEFORE_STAR = 0.3;
constexpr double SECONDS_AFTER_STAR = 0.5;

// In which places the stars of a rank stand, so that the row is even whatever their number.
const std::vector<int>& SlotsFor(int inTotalStars)
{
	constexpr int LEAST = 3;
	static const std::vector<int> SLOTS[] = {
	    {2, 3, 4}, {0, 2, 4, 6}, {0, 2, 3, 4, 6}, {0, 1, 2, 4, 5, 6}, {0, 1, 2, 3, 4, 5, 6}};
	const int index = std::clamp(inTotalStars - LEAST, 0, static_cast<int>(std::size(SLOTS)) - 1);
	return SLOTS[index];
}

} // namespace

void UiRankStarsHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RankEmblem", &UiRankStarsHUD::m_RankEmblem);
	outType.Field("m_RankIcon", &UiRankStarsHUD::m_RankIcon);
	outType.Field("m_RankCategory", &UiRankStarsHUD::m_RankCategory);
	outType.Field("m_DivisionNumb", &UiRankStarsHUD::m_DivisionNumb);
	outType.Field("m_EliteElements", &UiRankStarsHUD::m_EliteElements);
	outType.Field("m_ElitePosition", &UiRankStarsHUD::m_ElitePosition);
	outType.Field("m_Particles", &UiRankStarsHUD::m_Particles);
	outType.Field("m_PromotionParticle", &UiRankStarsHUD::m_PromotionParticle);
	outType.Field("m_DemotionParticle", &UiRankStarsHUD::m_DemotionParticle);
	outType.Field("m_RankStars", &UiRankStarsHUD::m_RankStars);
	outType.Field("m_RankStarsAdd", &UiRankStarsHUD::m_RankStarsAdd);
	outType.Field("m_RankStarsSubstract", &UiRankStarsHUD::m_RankStarsSubstract);
	outType.Field("m_BannerImage", &UiRankStarsHUD::m_BannerImage);
	outType.Field("m_StarEmpty", &UiRankStarsHUD::m_StarEmpty);
	outType.Field("m_StarFull", &UiRankStarsHUD::m_StarFull);
}

void UiRankStarsHUD::HandleDestroyed()
{
	m_RequestHolderEmblem.CleanUpAndAssign(nullptr);
	m_RequestHolderIcon.CleanUpAndAssign(nullptr);
}

void UiRankStarsHUD::ShowCategory(int inCategory)
{
	for (const engine::Ref<engine::SceneObject>& effect : m_Particles)
	{
		effect->SetActive(false);
	}
	m_RankCategory->SetText(NewMenus::Utils::StrGetRankCategoryName(inCategory));
	AssetBundlesManager& loader = AssetBundlesManager::Instance();
	loader.StartTask(SpriteLoader::LoadRankSprite(m_RankEmblem, m_RequestHolderEmblem, "rank_emblem_", inCategory,
	                                              AssetBundlePriority::PlayerFPV));
	loader.StartTask(SpriteLoader::LoadRankSprite(m_RankIcon, m_RequestHolderIcon, "rank_icon_", inCategory,
	                                              AssetBundlePriority::PlayerFPV));
}

void UiRankStarsHUD::ShowDivision(int inCategory, int inDivision)
{
	const bool isElite = inCategory == ELITE_CATEGORY;
	m_EliteElements->SetActive(isElite);
	m_DivisionNumb->Holder().SetActive(!isElite);
	m_DivisionNumb->SetText(HUDTexts::Get("Division_Num_" + std::to_string(inDivision)));
}

void UiRankStarsHUD::SetEndRank(int inCategory, int inDivision)
{
	ShowCategory(inCategory);
	ShowDivision(inCategory, inDivision);
}

void UiRankStarsHUD::SetRank(int inCategory, int inTotalStars, int inStars, int inDivision, RankUpgradeState inState)
{
	ShowCategory(inCategory);
	m_PromotionParticle->SetActive(inState == RankUpgradeState::Promotion);
	m_DemotionParticle->SetActive(inState == RankUpgradeState::Demotion);
	if (inState == RankUpgradeState::Normal)
	{
		m_Particles[static_cast<std::size_t>(inCategory)]->SetActive(true);
	}
	m_BannerImage->SetActive(inCategory != ELITE_CATEGORY);
	ShowDivision(inCategory, inDivision);
	const std::vector<int>& slots = SlotsFor(inTotalStars);
	for (int i = 0; i < static_cast<int>(m_RankStars.size()); ++i)
	{
		const bool isUsed = std::find(slots.begin(), slots.end(), i) != slots.end();
		m_RankStars[static_cast<std::size_t>(i)]->Holder().SetActive(isUsed && inCategory != ELITE_CATEGORY);
	}
	for (int star = 0; star < static_cast<int>(slots.size()); ++star)
	{
		SetStar(slots[static_cast<std::size_t>(star)], star < inStars);
	}
}

void UiRankStarsHUD::UpdateElitePosition(int inPosition)
{
	m_ElitePosition->SetText(std::to_string(inPosition));
}

void UiRankStarsHUD::SetStar(int inSlot, bool inIsFull)
{
	engine::Image& star = *m_RankStars[static_cast<std::size_t>(inSlot)];
	star.SetSprite(GetStar(inIsFull));
	star.SetColor(inIsFull ? FULL_STAR_COLOR : EMPTY_STAR_COLOR);
}

engine::Task UiRankStarsHUD::ShowStars(int inCategory, int inTotalStars, int inStars, int inOldStars)
{
	if (inCategory == ELITE_CATEGORY)
	{
		co_return;
	}
	const std::vector<int>& slots = SlotsFor(inTotalStars);
	const bool isGaining = inStars > inOldStars;
	for (int stars = inOldStars; stars != inStars; stars += isGaining ? 1 : -1)
	{
		const int slot = slots.at(static_cast<std::size_t>(isGaining ? stars : stars - 1));
		(isGaining ? m_RankStarsAdd : m_RankStarsSubstract)[static_cast<std::size_t>(slot)]->Play();
		co_await engine::Seconds(SECONDS_BEFORE_STAR);
		SetStar(slot, isGaining);
		co_await engine::Seconds(SECONDS_AFTER_STAR);
	}
}
