#include "game/hud/results/RankEmblemControllerHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/hud/status/HUDTexts.h"
#include "game/menus/format/MenuUtils.h"

namespace
{

const engine::Registration<RankEmblemControllerHUD> RANK_EMBLEM_CONTROLLER_HUD_REGISTRATION("RankEmblemControllerHUD");

constexpr int ELITE_EMBLEM = 4;

} // namespace

void RankEmblemControllerHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("RankEmblem", &RankEmblemControllerHUD::RankEmblem);
	outType.Field("RankIcon", &RankEmblemControllerHUD::RankIcon);
	outType.Field("Circle", &RankEmblemControllerHUD::Circle);
	outType.Field("RankCategory", &RankEmblemControllerHUD::RankCategory);
	outType.Field("DivisionNumb", &RankEmblemControllerHUD::DivisionNumb);
	outType.Field("CircleBg", &RankEmblemControllerHUD::CircleBg);
	outType.Field("EliteElements", &RankEmblemControllerHUD::EliteElements);
	outType.Field("ElitePosition", &RankEmblemControllerHUD::ElitePosition);
	outType.Field("Particles", &RankEmblemControllerHUD::Particles);
	outType.Field("PromotionParticle", &RankEmblemControllerHUD::PromotionParticle);
	outType.Field("DemotionParticle", &RankEmblemControllerHUD::DemotionParticle);
}

std::shared_ptr<engine::Sprite> RankEmblemControllerHUD::LoadSprite(const std::string& inPrefix, int inCategory)
{
	return engine::Resources::Load<engine::Sprite>("Gui/HUD/Rank/" + inPrefix + std::to_string(inCategory));
}

void RankEmblemControllerHUD::ShowCategory(int inCategory, int inDivision)
{
	for (const engine::Ref<engine::SceneObject>& effect : Particles)
	{
		effect->SetActive(false);
	}
	const bool isElite = inCategory == ELITE_EMBLEM;
	RankCategory->SetText(NewMenus::Utils::StrGetRankCategoryName(inCategory));
	RankEmblem->SetSprite(LoadSprite("rank_emblem_", inCategory));
	RankIcon->SetSprite(LoadSprite("rank_icon_", inCategory));
	EliteElements->SetActive(isElite);
	DivisionNumb->Holder().SetActive(!isElite);
	DivisionNumb->SetText(HUDTexts::Get("Division_Num_" + std::to_string(inDivision)));
}

void RankEmblemControllerHUD::SetEndRank(int inCategory, int inDivision)
{
	ShowCategory(inCategory, inDivision);
	CircleBg->SetActive(false);
}

void RankEmblemControllerHUD::SetRank(int inCategory, float inFill, int inDivision, RankUpgradeState inState)
{
	ShowCategory(inCategory, inDivision);
	PromotionParticle->SetActive(inState == RankUpgradeState::Promotion);
	DemotionParticle->SetActive(inState == RankUpgradeState::Demotion);
	if (inState == RankUpgradeState::Normal)
	{
		Particles[static_cast<std::size_t>(inCategory)]->SetActive(true);
	}
	CircleBg->SetActive(inCategory != ELITE_EMBLEM);
	Circle->SetFillAmount(inFill);
}

void RankEmblemControllerHUD::UpdateElitePosition(int inPosition)
{
	ElitePosition->SetText(std::to_string(inPosition));
}
