#include "game/backend/services/AppsFlyerManager.h"

#include "engine/core/Storage.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/text/Dates.h"

#include <algorithm>

using engine::Preferences;

namespace
{

constexpr const char* TOTAL_GOLD = "TotalGoldSpent";
constexpr const char* TOTAL_CASH = "TotalCashSpent";
constexpr const char* LAST_LOGIN = "LastLoginDay";
constexpr const char* LAST_MATCH = "LastMatchDay";
constexpr const char* CUSTOMER_ID = "AFCustomerId";

void SendAtCounts(const std::string& inEvent, int inCount, std::initializer_list<int> inMilestones)
{
	if (std::find(inMilestones.begin(), inMilestones.end(), inCount) != inMilestones.end())
	{
		AppsFlyerManager::TrackEvent(inEvent + "_" + std::to_string(inCount) + "x");
	}
}

} // namespace

void AppsFlyerManager::Init()
{
	_afEnabled = BackendService::Current().TitleId() == PlayFabTitleIds::Ostrane;
	AttributionService* service = AttributionService::Current();
	if (!_afEnabled || service == nullptr)
	{
		return;
	}
	if (Preferences::Has(CUSTOMER_ID))
	{
		service->SetCustomerUserId(Preferences::Text(CUSTOMER_ID));
	}
	service->Start();
	_isInit = true;
}

bool AppsFlyerManager::IsOn()
{
	return _afEnabled && _isInit && AttributionService::Current() != nullptr;
}

void AppsFlyerManager::TrackEvent(const std::string& inName)
{
	TrackRichEvent(inName, {{"value", "0"}});
}

void AppsFlyerManager::TrackRichEvent(const std::string& inName, const std::map<std::string, std::string>& inValues)
{
	if (IsOn())
	{
		AttributionService::Current()->TrackEvent(inName, inValues);
	}
}

// --- Matches ---

void AppsFlyerManager::QuickMacthStartedEvent()
{
	SendAtCounts("quick_match_started", static_cast<int>(++ProfileStatistics::Current().m_CasualMatchesPlayed),
	             {1, 3, 10});
}

void AppsFlyerManager::RankedMatchStartedEvent()
{
	SendAtCounts("ranked_match_started", static_cast<int>(++ProfileStatistics::Current().m_RankedMatchesPlayed),
	             {1, 3, 10});
}

void AppsFlyerManager::AnyMatchStartedEvent()
{
	const ProfileStatistics& played = ProfileStatistics::Current();
	SendAtCounts("any_match_started", static_cast<int>(played.m_CasualMatchesPlayed + played.m_RankedMatchesPlayed),
	             {50, 100, 250, 500});
	DailyMatch();
}

void AppsFlyerManager::DailyMatch()
{
	OnceADay(LAST_MATCH, "retention_dateX_playedGame");
}

void AppsFlyerManager::QuickMacthWonEvent()
{
	SendAtCounts("quick_match_won", PfPlayerData::CasualVictoriesCounter, {1, 3, 10});
}

// --- The rest ---

void AppsFlyerManager::DailyLogin()
{
	if (!IsOn())
	{
		return;
	}
	if (!Preferences::Has(CUSTOMER_ID))
	{
		Preferences::SetText(CUSTOMER_ID, PfPlayerData::PlayerId);
		AttributionService::Current()->SetCustomerUserId(PfPlayerData::PlayerId);
	}
	OnceADay(LAST_LOGIN, "retention_dateX_activity");
}

void AppsFlyerManager::GoldStoreVisited()
{
	TrackEvent("purchase_gold_visited");
}

void AppsFlyerManager::UserSpentGold(int inAmount)
{
	CountUpTo(TOTAL_GOLD, 100, inAmount, "user_spent_100_gold");
}

void AppsFlyerManager::UserSpentCash(int inAmount)
{
	CountUpTo(TOTAL_CASH, 1000, inAmount, "user_spent_1000_coins");
}

void AppsFlyerManager::RankReached(int inRankId)
{
	TrackEvent("rank_" + std::to_string(inRankId));
}

void AppsFlyerManager::CountUpTo(const char* inKey, int inLimit, int inAmount, const std::string& inEvent)
{
	const int before = Preferences::Number(inKey);
	if (!IsOn() || before >= inLimit)
	{
		return;
	}
	if (before + inAmount >= inLimit)
	{
		TrackEvent(inEvent);
	}
	Preferences::SetNumber(inKey, before + inAmount);
}

void AppsFlyerManager::OnceADay(const char* inKey, const std::string& inEvent)
{
	const Dates::Calendar today = Dates::LocalNow();
	const int stamp = today.Month * 100 + today.Day;
	if (IsOn() && Preferences::Number(inKey) != stamp)
	{
		Preferences::SetNumber(inKey, stamp);
		TrackEvent(inEvent);
	}
}
