#include "game/menus/profile/UiRankEmblemController.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"

namespace
{

const engine::Registration<UiRankEmblemController> RANK_EMBLEM_CONTROLLER("UiRankEmblemController");

} // namespace

void UiRankEmblemController::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("Circle", &UiRankEmblemController::Circle);
	outType.Field("CircleBg", &UiRankEmblemController::CircleBg);
}

void UiRankEmblemController::SetEndRank(int inCategory, int inDivision)
{
	ShowRank(inCategory, inDivision, AssetBundlePriority::PlayerFPV);
	CircleBg->SetActive(false);
}

void UiRankEmblemController::SetRank(int inCategory, float inFill, int inDivision, RankUpgradeState inState)
{
	ShowRank(inCategory, inDivision, AssetBundlePriority::PlayerFPV);
	ShowEffect(inCategory, inState);
	CircleBg->SetActive(inCategory != RankStanding::ELITE);
	Circle->SetFillAmount(inFill);
}
