/*
 * Fills the end-of-season screen and pays out its gold on the second tap. SetEndScreen derives the
 * rank and the gold from PfGameData::SeasonReward and resets the page counter, so it has to run
 * before the first ScreenTouched. Both the label and the payout take the amount from
 * GoldOfTheSeason.
 */
#include "game/menus/dialogs/EndSeasonManager.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/profile/UiRankEmblemController.h"

#include <algorithm>

using engine::UiManager;

namespace
{

const engine::Registration<EndSeasonManager> END_SEASON_MANAGER("EndSeasonManager");

std::size_t RankOfTheSeason()
{
	// Falls back to rank 0 if there is no season reward or its value is negative, which would
	// otherwise become a huge index.
	return static_cast<std::size_t>(PfGameData::SeasonReward ? std::max(PfGameData::SeasonReward->SeasonReward, 0) : 0);
}

} // namespace

void EndSeasonManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("RanEmblem", &EndSeasonManager::RanEmblem);
	outType.Field("RankText", &EndSeasonManager::RankText);
	outType.Field("CoinsReward", &EndSeasonManager::CoinsReward);
	outType.Operation("SetEndScreen", &EndSeasonManager::SetEndScreen);
}

int EndSeasonManager::GoldOfTheSeason()
{
	// Two lookups: the rank selects an entry in RankPoints, and that entry's RankCat selects the
	// gold. Ranks of the same category therefore earn the same amount. at() throws if either table
	// is too short.
	const RankPoint& rank = PfGameData::RankPoints.at(RankOfTheSeason());
	return PfGameData::SeasonGoldReward.at(static_cast<std::size_t>(rank.RankCat));
}

void EndSeasonManager::SetEndScreen()
{
	if (RanEmblem)
	{
		const RankPoint& rank = PfGameData::RankPoints.at(RankOfTheSeason());
		RanEmblem->UpdateElitePosition(PfPlayerData::OldElitePos);
		RanEmblem->SetEndRank(rank.RankCat, rank.Division);
		if (PfPlayerData::OldElitePos == 0)
		{
			// The player missed the whole last season; the reward is for an earlier one.
			RanEmblem->HideElitePosition();
		}
	}
	RankText->SetText(NewMenus::Utils::GetText(GlobalStrings::EndSeasonRank) + " " +
	                  NewMenus::Utils::StrGetRankName(static_cast<int>(RankOfTheSeason())));
	CoinsReward->SetText(std::to_string(GoldOfTheSeason()));
	// Makes the next tap turn the page again, even if this component has already shown an earlier
	// season's end.
	_screenCount = 0;
}

bool EndSeasonManager::ScreenTouched()
{
	if (_screenCount == 0)
	{
		_screenCount = 1;
		UiManager::Hide("EnSeason_Rank");
		UiManager::Show("EndSeason_Reward");
		return false;
	}
	PfPlayerData::GetSeasonReward(GoldOfTheSeason());
	return true;
}
