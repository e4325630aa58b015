#include "game/menus/infamy/UiInfamyDailyInfo.h"

#include "engine/core/Fields.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/infamy/UiInfamyDailyPath.h"
#include "game/menus/shell/MainMenuManager.h"

#include <iterator>

using engine::UiManager;

namespace
{

const engine::Registration<UiInfamyDailyInfo> UI_INFAMY_DAILY_INFO("UiInfamyDailyInfo");

constexpr const char* WEALTH = "MainMenuWealth";

std::string TextOf(const std::string& inKey)
{
	return TextLocalization::TextBase::GetRaw(inKey).value_or("");
}

bool IsSafe(const InfamyDailyReward& inReward)
{
	return inReward.Type == "Safe";
}

std::string NameOf(const InfamyDailyReward& inReward)
{
	return IsSafe(inReward) ? engine::ToUpper(TextOf(GlobalStrings::StrSafeName + std::to_string(inReward.SafeId)))
	                        : TextOf(inReward.CUR) + " x" + std::to_string(inReward.Amount);
}

// Returns nullptr when all are claimed.
const InfamyDailyReward* NextReward()
{
	const auto next = static_cast<std::size_t>(PfPlayerData::TotalDailyRewardsUnlocked);
	return next < PfGameData::InfamyDailyRewards.size() ? &PfGameData::InfamyDailyRewards[next] : nullptr;
}

} // namespace

void UiInfamyDailyInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("FirstRewardText", &UiInfamyDailyInfo::FirstRewardText);
	outType.Field("SecondRewardText", &UiInfamyDailyInfo::SecondRewardText);
	outType.Field("ThirdRewardText", &UiInfamyDailyInfo::ThirdRewardText);
	outType.Field("FourthRewardText", &UiInfamyDailyInfo::FourthRewardText);
	outType.Field("NextRewardName", &UiInfamyDailyInfo::NextRewardName);
	outType.Field("MatchTicks", &UiInfamyDailyInfo::MatchTicks);
	outType.Field("PrizeImages", &UiInfamyDailyInfo::PrizeImages);
	outType.Field("DailyPath", &UiInfamyDailyInfo::DailyPath);
	outType.Field("ButtonObject", &UiInfamyDailyInfo::ButtonObject);
	outType.Field("CompletedText", &UiInfamyDailyInfo::CompletedText);
	outType.Field("NextRewardTitle", &UiInfamyDailyInfo::NextRewardTitle);
	outType.Field("RewardBackground", &UiInfamyDailyInfo::RewardBackground);
	outType.Operation("ClaimInfamy", &UiInfamyDailyInfo::ClaimInfamy);
	outType.Operation("CloseInfamyDailyInfo", &UiInfamyDailyInfo::CloseInfamyDailyInfo);
}

void UiInfamyDailyInfo::HandleEnabled()
{
	if (PfGameData::InfamyDailyRewards.empty())
	{
		return;
	}
	SetInfo();
	SetStaticTexts();
	_buttonHasAwaited = true;
	_onClosingAnim = false;
	Messenger<>::Listen(this, Messages::InfamyDailyClose, &UiInfamyDailyInfo::CloseInfamyDailyInfo);
	Listen(PfPlayerData::OnAllReloaded, &UiInfamyDailyInfo::SetInfo);
}

void UiInfamyDailyInfo::HandleDisabled()
{
	if (!_buttonHasAwaited)
	{
		// Closed before the balance was updated.
		PfPlayerData::UpdateCurrencies();
	}
}

// --- Display ---

bool UiInfamyDailyInfo::IsClaimAvailable()
{
	return PfPlayerData::DailyVictories >= PfPlayerData::NextDailyRewardId &&
	       !PfPlayerData::AllDailyRewardsAreCompleted;
}

void UiInfamyDailyInfo::SetInfo()
{
	const bool canClaim = IsClaimAvailable();
	RewardBackground->SetColor(canClaim ? GlobalStrings::BackgroundCommonBlue : GlobalStrings::BackgroundBlack);
	ButtonObject->SetActive(canClaim);
	DailyPath->SetupPath();
	const InfamyDailyReward* next = NextReward();
	CompletedText->SetActive(next == nullptr);
	NextRewardName->Holder().SetActive(next != nullptr);
	NextRewardTitle->SetActive(next != nullptr);
	const auto claimed = static_cast<std::size_t>(PfPlayerData::TotalDailyRewardsUnlocked);
	for (std::size_t i = 0; i < PrizeImages.size(); ++i)
	{
		PrizeImages[i]->SetActive(i == claimed);
	}
	for (std::size_t i = 0; i < MatchTicks.size(); ++i)
	{
		MatchTicks[i]->SetActive(i < claimed);
	}
	if (next != nullptr)
	{
		NextRewardName->SetText(NameOf(*next));
	}
}

void UiInfamyDailyInfo::SetStaticTexts()
{
	const struct
	{
		engine::Ref<engine::Label> Text;
		const char* Key;
	} rows[] = {{FirstRewardText, GlobalStrings::StrDailyRewardFirst},
	            {SecondRewardText, GlobalStrings::StrDailyRewardSecond},
	            {ThirdRewardText, GlobalStrings::StrDailyRewardThird},
	            {FourthRewardText, GlobalStrings::StrDailyRewardFourth}};
	const std::vector<InfamyDailyReward>& rewards = PfGameData::InfamyDailyRewards;
	for (std::size_t i = 0; i < std::size(rows) && i < rewards.size(); ++i)
	{
		rows[i].Text->SetText(TextOf(rows[i].Key) + " = " + NameOf(rewards[i]));
	}
}

// --- Claiming ---

void UiInfamyDailyInfo::ClaimInfamy()
{
	const InfamyDailyReward* next = NextReward();
	if (!_buttonHasAwaited || next == nullptr || !IsClaimAvailable())
	{
		return;
	}
	MainMenuManager::PlayButtonSound();
	const bool isSafe = IsSafe(*next);
	if (isSafe)
	{
		Messenger<int>::Broadcast(Messages::SetSafeReward, next->SafeId);
		UiManager::SendGameEvent("OpenSafeReward");
	}
	else
	{
		PfPlayerData::Earn(next->CUR, next->Amount);
		Metrics::AddCurrency(next->CUR == GlobalStrings::GoldCode ? "Gold" : "Cash", static_cast<float>(next->Amount),
		                     "Claim Infamy", std::to_string(PfPlayerData::NextDailyRewardId));
	}
	PfPlayerData::ClaimInfamyPrize();
	_buttonHasAwaited = false;
	if (!isSafe)
	{
		StartTask(WaitForAnimsAndPlayFab());
	}
}

engine::Task UiInfamyDailyInfo::WaitForAnimsAndPlayFab()
{
	constexpr double SECONDS_TO_COME = 0.5;
	constexpr double SECONDS_TO_COUNT = 1.4;
	UiManager::Show(WEALTH);
	co_await engine::Seconds(SECONDS_TO_COME);
	PfPlayerData::PropagateNewUserData();
	co_await engine::Seconds(SECONDS_TO_COUNT);
	if (!_onClosingAnim)
	{
		UiManager::Hide(WEALTH);
	}
	SetInfo();
	_buttonHasAwaited = true;
}

void UiInfamyDailyInfo::CloseInfamyDailyInfo()
{
	if (UiManager::AreClicksDisabled())
	{
		return;
	}
	_onClosingAnim = true;
	for (const std::vector<engine::Ref<engine::SceneObject>>* pictures : {&MatchTicks, &PrizeImages})
	{
		for (const engine::Ref<engine::SceneObject>& picture : *pictures)
		{
			picture->SetActive(false);
		}
	}
	UiManager::SendGameEvent("OpenMainMenu");
	MainMenuManager::PlayBackSound();
}
