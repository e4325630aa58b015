/*
 * Shows a rank by loading two sprites whose paths end in the category number: category 3 uses
 * rank_emblem_3 and rank_icon_3 from Gui/HUD/Rank/. The second argument of ShowPictures has no
 * effect.
 */
#include "unused/hud/results/RankEmblemControllerHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/ui/Image.h"

namespace
{

const engine::Registration<RankEmblemControllerHUD> RANK_EMBLEM_CONTROLLER_HUD_REGISTRATION("RankEmblemControllerHUD");

} // namespace

std::shared_ptr<engine::Sprite> RankEmblemControllerHUD::LoadSprite(const std::string& inPrefix, int inCategory)
{
	return engine::Resources::Load<engine::Sprite>("Gui/HUD/Rank/" + inPrefix + std::to_string(inCategory));
}

void RankEmblemControllerHUD::ShowPictures(int inCategory, int)
{
	RankEmblem->SetSprite(LoadSprite("rank_emblem_", inCategory));
	RankIcon->SetSprite(LoadSprite("rank_icon_", inCategory));
}
