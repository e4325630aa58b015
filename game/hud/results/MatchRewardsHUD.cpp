#include "game/hud/results/MatchRewardsHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/hud/status/HUDTexts.h"
#include "game/menus/format/MenuTexts.h"
#include "game/stats/results/GameReward.h"

#include <algorithm>

namespace
{

const engine::Registration<SafeRewardHUD> SAFE_REWARD_HUD_REGISTRATION("SafeRewardHUD");
const engine::Registration<WeeklyRewardHUD> WEEKLY_REWARD_HUD_REGISTRATION("WeeklyRewardHUD");

int Statistic(const char* inName)
{
	const StatisticValue* value = PfPlayerData::UserStatistics.Find(inName);
	return value != nullptr ? value->Value : 0;
}

} // namespace

// --- Safe ---

void SafeRewardHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SafeWon", &SafeRewardHUD::m_SafeWon);
	outType.Field("m_SafeNoFreeSlot", &SafeRewardHUD::m_SafeNoFreeSlot);
	outType.Field("m_SafeNoReward", &SafeRewardHUD::m_SafeNoReward);
	outType.Field("m_SafeUnknown", &SafeRewardHUD::m_SafeUnknown);
	outType.Field("m_SafeWonTutorial", &SafeRewardHUD::m_SafeWonTutorial);
	outType.Field("m_SafeNameText", &SafeRewardHUD::m_SafeNameText);
	outType.Field("m_SafeWonImage", &SafeRewardHUD::m_SafeWonImage);
}

void SafeRewardHUD::HandleStarted()
{
	if (GameReward::Instance() != nullptr)
	{
		GameReward::Instance()->OnRewardReceived.Add(this, &SafeRewardHUD::OnRewardReceived);
	}
}

void SafeRewardHUD::HandleDestroyed()
{
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

void SafeRewardHUD::OnRewardReceived(bool inIsWon, int inSafeId, int inRankPoints)
{
	if (!inIsWon)
	{
		SetNoReward();
		return;
	}
	if (inSafeId < 0)
	{
		inRankPoints == GameReward::UNKNOWN_RANK_POINTS ? SetUnknown() : SetNoFreeSlot();
		return;
	}
	m_SafeNameText->SetText(HUDTexts::Fill("HUD_SAFE_WON", engine::ToUpper(NewMenus::Utils::StrGetSafeName(inSafeId))));
	StartTask(SpriteLoader::LoadSafeSprite(m_SafeWonImage, m_RequestHolder, inSafeId));
	SetWon();
}

void SafeRewardHUD::ShowBlock(const engine::Ref<engine::SceneObject>& inBlock)
{
	for (const engine::Ref<engine::SceneObject>& block :
	     {m_SafeWon, m_SafeNoFreeSlot, m_SafeNoReward, m_SafeUnknown, m_SafeWonTutorial})
	{
		block->SetActive(block == inBlock);
	}
}

// --- Weekly victories ---

void WeeklyRewardHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeeklyRewardBar", &WeeklyRewardHUD::m_WeeklyRewardBar);
	outType.Field("m_StarsNumberText", &WeeklyRewardHUD::m_StarsNumberText);
	outType.Field("m_VictoriesToClaimText", &WeeklyRewardHUD::m_VictoriesToClaimText);
	outType.Field("m_VictoriesFillImage", &WeeklyRewardHUD::m_VictoriesFillImage);
}

void WeeklyRewardHUD::HandleStarted()
{
	if (!GameDefs::GameMode::IsCasual())
	{
		m_WeeklyRewardBar->SetActive(false);
	}
	else if (GameReward::Instance() != nullptr)
	{
		GameReward::Instance()->OnRewardReceived.Add(this, &WeeklyRewardHUD::OnRewardReceived);
	}
}

WeeklyRewardHUD::StatsValues WeeklyRewardHUD::GetStatsValues(bool inIsWon)
{
	const int total = Statistic(GlobalStrings::TotalCasualVictories);
	const int week = Statistic(GlobalStrings::WeekCasualVictories);
	return inIsWon ? StatsValues{total + 1, week + 1} : StatsValues{std::max(total - 1, 0), week};
}

void WeeklyRewardHUD::UpdateStatsValues(const StatsValues& inValues)
{
	PfPlayerData::SetCasualVictories(inValues.Total, inValues.Week);
}

void WeeklyRewardHUD::OnRewardReceived(bool inIsWon, int, int)
{
	const StatsValues values = GetStatsValues(inIsWon);
	if (inIsWon)
	{
		PfPlayerData::CountCasualVictory();
	}
	UpdateStatsValues(values);
	m_VictoriesToClaimText->SetText(NewMenus::Utils::GetText(
	    GlobalStrings::StrMainCasualVictories, std::to_string(values.Week), std::to_string(WeeklyVictories)));
	m_StarsNumberText->SetText(std::to_string(values.Total));
	m_VictoriesFillImage->SetFillAmount(static_cast<float>(std::min(values.Week, WeeklyVictories)) /
	                                    static_cast<float>(WeeklyVictories));
}
