#include "game/menus/profile/RankEmblemView.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"

#include <algorithm>

namespace
{

// Players can't be demoted from the first ranks.
constexpr int FIRST_DEMOTABLE_RANK = 4;

} // namespace

// --- What to display ---

int RankStanding::RealRankId(int inPoints)
{
	const std::vector<RankStar>& ranks = PfGameData::RankStars;
	const auto next = std::find_if(ranks.begin(), ranks.end(),
	                               [inPoints](const RankStar& inRank) { return inRank.Points >= inPoints; });
	return std::max(static_cast<int>(next - ranks.begin()) - 1, 0);
}

RankStanding RankStanding::Of(int inPoints, int inRankId)
{
	const std::vector<RankStar>& ranks = PfGameData::RankStars;
	if (ranks.empty())
	{
		return {};
	}
	const auto id = static_cast<std::size_t>(std::clamp(inRankId, 0, static_cast<int>(ranks.size()) - 1));
	const RankStar& rank = ranks[id];
	if (rank.RankCat == ELITE || id + 1 == ranks.size())
	{
		return {.Category = rank.RankCat, .TotalStars = 0, .Stars = 0, .Division = 0};
	}
	RankStanding standing{.Category = rank.RankCat,
	                      .TotalStars = ranks[id + 1].Points - rank.Points,
	                      .Stars = inPoints - rank.Points,
	                      .Division = rank.Division};
	if (standing.Stars == standing.TotalStars)
	{
		standing.State = RankUpgradeState::Promotion;
	}
	else if (RealRankId(inPoints) < inRankId && inRankId >= FIRST_DEMOTABLE_RANK)
	{
		standing.State = RankUpgradeState::Demotion;
		standing.Stars = 0;
	}
	return standing;
}

// --- The emblem ---

void RankEmblemView::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("RankEmblem", &RankEmblemView::RankEmblem);
	outType.Field("RankIcon", &RankEmblemView::RankIcon);
	outType.Field("RankCategory", &RankEmblemView::RankCategory);
	outType.Field("DivisionNumb", &RankEmblemView::DivisionNumb);
	outType.Field("EliteElements", &RankEmblemView::EliteElements);
	outType.Field("ElitePosition", &RankEmblemView::ElitePosition);
	outType.Field("Particles", &RankEmblemView::Particles);
	outType.Field("PromotionParticle", &RankEmblemView::PromotionParticle);
	outType.Field("DemotionParticle", &RankEmblemView::DemotionParticle);
}

void RankEmblemView::HandleDestroyed()
{
	m_RequestHolderEmblem.CleanUpAndAssign(nullptr);
	m_RequestHolderIcon.CleanUpAndAssign(nullptr);
}

void RankEmblemView::UpdateElitePosition(int inPosition)
{
	ElitePosition->SetText(std::to_string(inPosition));
}

void RankEmblemView::HideElitePosition()
{
	EliteElements->SetActive(false);
}

void RankEmblemView::ShowRank(int inCategory, int inDivision, int inPriority)
{
	for (const engine::Ref<engine::SceneObject>& effect : Particles)
	{
		effect->SetActive(false);
	}
	RankCategory->SetText(NewMenus::Utils::StrGetRankCategoryName(inCategory));
	ShowPictures(inCategory, inPriority);
	const bool isElite = inCategory == RankStanding::ELITE;
	EliteElements->SetActive(isElite);
	DivisionNumb->Holder().SetActive(!isElite);
	if (!isElite)
	{
		DivisionNumb->SetText(NewMenus::Utils::GetText(GlobalStrings::StrDivisionNum + std::to_string(inDivision)));
	}
}

// The manager runs the loads, because the emblem may be disabled meanwhile.
void RankEmblemView::ShowPictures(int inCategory, int inPriority)
{
	if (m_RequestHolderEmblem.Sprite() == nullptr)
	{
		// Don't show the lock of players without a rank until the first pictures are loaded.
		RankEmblem->SetSprite(nullptr);
		RankIcon->SetSprite(nullptr);
	}
	AssetBundlesManager& loader = AssetBundlesManager::Instance();
	loader.StartTask(
	    SpriteLoader::LoadRankSprite(RankEmblem, m_RequestHolderEmblem, "rank_emblem_", inCategory, inPriority));
	loader.StartTask(SpriteLoader::LoadRankSprite(RankIcon, m_RequestHolderIcon, "rank_icon_", inCategory, inPriority));
}

void RankEmblemView::ShowEffect(int inCategory, RankUpgradeState inState)
{
	PromotionParticle->SetActive(inState == RankUpgradeState::Promotion);
	DemotionParticle->SetActive(inState == RankUpgradeState::Demotion);
	if (inState == RankUpgradeState::Normal)
	{
		Particles.at(static_cast<std::size_t>(inCategory))->SetActive(true);
	}
}
