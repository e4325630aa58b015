/*
 * Reads the player's weekly casual progress and shows it on two panels. Both take a snapshot
 * through `CasualReward::Read` when enabled and again whenever the player data is reloaded, while
 * their updates refresh the countdown from the current time. The panel in the main menu also
 * handles the press, which claims the reward or asks for a match, depending on the snapshot.
 */
#include "game/menus/lobby/CasualReward.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/CasualPrize.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"

#include <algorithm>

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiPanelCasual> UI_PANEL_CASUAL("UiPanelCasual");
const engine::Registration<UiCasualPrelobbyRewardInfo> UI_CASUAL_PRELOBBY_REWARD_INFO("UiCasualPrelobbyRewardInfo");

constexpr std::int64_t HOUR = 3'600'000; // milliseconds
constexpr std::int64_t HOURS_PER_DAY = 24;

// Rounds down for a positive divisor, where plain division would round towards zero. One
// millisecond past the end is therefore hour -1 and not hour 0, which still belongs to the running
// week.
std::int64_t FloorDivide(std::int64_t inNumber, std::int64_t inBy)
{
	return inNumber / inBy - (inNumber % inBy < 0 ? 1 : 0);
}

} // namespace

// --- The week ---

std::optional<CasualReward> CasualReward::Read()
{
	if (!PfPlayerData::CasualResetDate)
	{
		return std::nullopt;
	}
	CasualReward reward;
	const auto& statistics = PfPlayerData::UserStatistics;
	// A statistic that is missing leaves its default of 0 in place.
	if (const StatisticValue* total = statistics.Find(GlobalStrings::TotalCasualVictories))
	{
		reward.Total = total->Value;
	}
	if (const StatisticValue* week = statistics.Find(GlobalStrings::WeekCasualVictories))
	{
		reward.Week = week->Value;
		reward.Version = static_cast<std::uint32_t>(week->Version);
	}
	else
	{
		// Has to come before the `IsTaken` check below, which reads `CasualResetVersion`.
		PfPlayerData::SetCasualResetVersion(-1);
	}
	reward.IsClaimed = CasualPrize::IsTaken(PfPlayerData::CasualResetVersion, reward.Version);
	return reward;
}

std::string CasualReward::ProgressText() const
{
	// The number of wins isn't capped here, so the text can show more than are needed, unlike the
	// bar in `FillAmount`.
	return GetText(Week >= CasualPrize::VICTORIES ? GlobalStrings::StrMainCasualVictoriesAll
	                                              : GlobalStrings::StrMainCasualVictories,
	               std::to_string(Week), std::to_string(CasualPrize::VICTORIES));
}

float CasualReward::FillAmount() const
{
	// Converted before dividing, because integer division would stay at 0 until the goal is
	// reached. If ten wins are needed, 7 give 0.7, and 12 are capped to 1.0.
	return static_cast<float>(std::min(Week, CasualPrize::VICTORIES)) / static_cast<float>(CasualPrize::VICTORIES);
}

std::int64_t CasualReward::HoursLeft()
{
	// Uses server time rather than the device's clock. Until the `ServerTime` object exists, the
	// start time stands in for it.
	const std::int64_t now = PfGameData::ServerTime ? PfGameData::ServerTime->GetTimeMs() : PfGameData::StartServerTime;
	// Without a reset date the difference is 0, and so is the result.
	return FloorDivide(PfPlayerData::CasualResetDate.value_or(now) - now, HOUR);
}

std::string CasualReward::RemainingText(std::int64_t inHours, bool inIsClaimed)
{
	// 49 hours become 2 days and 1 hour, and 24 become 1 day and 0 hours. 23 hours give 0 days and
	// use the text with hours alone.
	const std::int64_t days = FloorDivide(inHours, HOURS_PER_DAY);
	if (days >= 1)
	{
		return GetText(inIsClaimed ? GlobalStrings::StrMainCasualResetTimeDaysClaimed
		                           : GlobalStrings::StrMainCasualResetTimeDays,
		               std::to_string(days), std::to_string(inHours - days * HOURS_PER_DAY));
	}
	return GetText(inIsClaimed ? GlobalStrings::StrMainCasualResetTimeHoursClaimed
	                           : GlobalStrings::StrMainCasualResetTimeHours,
	               std::to_string(inHours));
}

// --- In the main menu ---

void UiPanelCasual::Describe(engine::TypeDescription& outType)
{
	outType.Field("ToClaim", &UiPanelCasual::ToClaim);
	outType.Field("CasualResetTimeToClaim", &UiPanelCasual::CasualResetTimeToClaim);
	outType.Field("CasualVictories", &UiPanelCasual::CasualVictories);
	outType.Field("ClaimReward", &UiPanelCasual::ClaimReward);
	outType.Field("VictoriesToClaimText", &UiPanelCasual::VictoriesToClaimText);
	outType.Field("VictoriesFillImage", &UiPanelCasual::VictoriesFillImage);
	outType.Field("Claimed", &UiPanelCasual::Claimed);
	outType.Field("CasualResetTimeClaimed", &UiPanelCasual::CasualResetTimeClaimed);
	outType.Field("CasualVictoriesClaimed", &UiPanelCasual::CasualVictoriesClaimed);
	outType.Operation("CasualPressed", &UiPanelCasual::CasualPressed);
}

void UiPanelCasual::HandleEnabled()
{
	// The data may have been loaded before the panel was enabled, so it is shown at once as well
	// as after the next reload.
	Listen(PfPlayerData::OnAllReloaded, &UiPanelCasual::ShowReward);
	ShowReward();
}

void UiPanelCasual::ShowReward()
{
	// Hours left are 0 or more while the week runs, so -1 makes the next update write the
	// countdown again.
	m_TotalHours = -1;
	m_Reward = CasualReward::Read();
	// Until the reset date is known, the controls keep their present content and `HandleUpdate`
	// does nothing.
	if (!m_Reward)
	{
		return;
	}
	CasualVictories->SetText(std::to_string(m_Reward->Total));
	CasualVictoriesClaimed->SetText(std::to_string(m_Reward->Total));
	// Also decides what `CasualPressed` does, so the visible claim marker and the effect of a
	// press come from the same snapshot.
	_canRewardBeReclaimed = !m_Reward->IsClaimed && m_Reward->Week >= CasualPrize::VICTORIES;
	ClaimReward->SetActive(_canRewardBeReclaimed);
	VictoriesToClaimText->SetText(m_Reward->ProgressText());
	VictoriesFillImage->SetFillAmount(m_Reward->FillAmount());
	ToClaim->SetActive(!m_Reward->IsClaimed);
	Claimed->SetActive(m_Reward->IsClaimed);
}

void UiPanelCasual::HandleUpdate()
{
	if (!m_Reward)
	{
		return;
	}
	// The text changes once an hour at most, so the labels are left alone in between.
	if (const std::int64_t hours = CasualReward::HoursLeft(); hours != m_TotalHours)
	{
		m_TotalHours = hours;
		// Both variants are filled, since `ShowReward` decides which of the two blocks is visible.
		CasualResetTimeToClaim->SetText(CasualReward::RemainingText(hours, false));
		CasualResetTimeClaimed->SetText(CasualReward::RemainingText(hours, true));
	}
}

void UiPanelCasual::CasualPressed()
{
	const MainMenuManager* menu = MainMenuManager::Instance();
	const bool isLeaving =
	    menu != nullptr && !menu->IsScreenOpen("MainMenu"); // after the first click of a double click
	if (UiManager::AreClicksDisabled() || isLeaving)
	{
		return;
	}
	// Covers an unfinished week as well as one whose reward is already claimed: both lead to a
	// match.
	if (!_canRewardBeReclaimed)
	{
		UiManager::SendGameEvent("StartCasualMatch");
		return;
	}
	PfPlayerData::ClaimCasualReward();
	// Stores the week whose reward was claimed; `Read` later hands the stored version and the
	// current one to `IsTaken`.
	PfPlayerData::SetCasualResetVersion(static_cast<int>(m_Reward->Version));
}

// --- On the party's screen ---

void UiCasualPrelobbyRewardInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("CasualResetTime", &UiCasualPrelobbyRewardInfo::CasualResetTime);
	outType.Field("StarsNum", &UiCasualPrelobbyRewardInfo::StarsNum);
	outType.Field("VictoriesImage", &UiCasualPrelobbyRewardInfo::VictoriesImage);
	outType.Field("VictoriesText", &UiCasualPrelobbyRewardInfo::VictoriesText);
	outType.Field("VictoriesFillImage", &UiCasualPrelobbyRewardInfo::VictoriesFillImage);
}

void UiCasualPrelobbyRewardInfo::HandleEnabled()
{
	Listen(PfPlayerData::OnAllReloaded, &UiCasualPrelobbyRewardInfo::ShowReward);
	ShowReward();
}

void UiCasualPrelobbyRewardInfo::ShowReward()
{
	// The claim can happen within the same hour. The reset lets `HandleUpdate` switch to the
	// claimed wording although the number of hours is unchanged.
	m_TotalHours = -1;
	m_Reward = CasualReward::Read();
	if (!m_Reward)
	{
		return;
	}
	StarsNum->SetText(std::to_string(m_Reward->Total));
	VictoriesImage->SetActive(!m_Reward->IsClaimed);
	// There is one label here instead of two blocks, so the claimed notice takes the place of the
	// progress.
	VictoriesText->SetText(m_Reward->IsClaimed ? GetText(GlobalStrings::StrMainRewardClaimed)
	                                           : m_Reward->ProgressText());
	VictoriesFillImage->SetFillAmount(m_Reward->FillAmount());
}

void UiCasualPrelobbyRewardInfo::HandleUpdate()
{
	if (!m_Reward)
	{
		return;
	}
	if (const std::int64_t hours = CasualReward::HoursLeft(); hours != m_TotalHours)
	{
		m_TotalHours = hours;
		// The wording depends on `IsClaimed` at the time of writing, so a new snapshot must be
		// followed by a new write.
		CasualResetTime->SetText(CasualReward::RemainingText(hours, m_Reward->IsClaimed));
	}
}
