/*
 * Fetches the player's backend data in one combined request, unpacks it into s_Data and derives
 * further values for the screens. GetUserAccountInfo starts a load; OnGetUserAccountInfoSuccess
 * clears the cached collections, takes over inventory, statistics and records, then broadcasts the
 * result. Process is a separate step, because it compares the player's data with the title's:
 * cards, season reward, daily rewards and advisor keys. Later reloads pass through ReadAgain,
 * which asks again if a write may have overtaken the response. The public names are const
 * references into s_Data, so a change there shows through them at once.
 */
#include "game/backend/player/PfPlayerData.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/backend/rules/AccountRules.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/text/CountryNames.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>
#include <functional>

using engine::Log;

namespace
{

// Reads a player's records by key. Returns the default if a record is missing or invalid; invalid ones are logged.
class PlayerRecordReader
{
public:
	explicit PlayerRecordReader(const OrderedMap<UserDataRecord>& inData) : m_Data(inData) {}

	// T follows from the default where one is given; calls without a default must name it, as in
	// Read<int>.
	template <class T>
	T Read(const char* inKey, T inDefault = {}) const
	{
		const UserDataRecord* record = m_Data.Find(inKey);
		if (record != nullptr)
		{
			try
			{
				return JsonRecord::Parse<T>(record->Value);
			}
			catch (const JsonError& error)
			{
				Log::Warning("Player data " + std::string(inKey) + ": " + error.what());
			}
		}
		return inDefault;
	}

private:
	// Held by reference, so a reader must not outlive the response whose map it reads.
	const OrderedMap<UserDataRecord>& m_Data;
};

// A missing key and a text that is no number both count as 0.
int NumberOf(const OrderedMap<std::string>& inData, const char* inKey)
{
	const std::string* text = inData.Find(inKey);
	int number = 0;
	return text != nullptr && DataParsing::ParseInt(*text, number) ? number : 0;
}

CombinedInfoParameters AllOfPlayer()
{
	CombinedInfoParameters wanted;
	wanted.GetUserData = true;
	wanted.GetUserReadOnlyData = true;
	wanted.GetUserInventory = true;
	wanted.GetUserVirtualCurrency = true;
	wanted.GetUserAccountInfo = true;
	wanted.GetPlayerProfile = true;
	wanted.GetPlayerStatistics = true;
	wanted.GetTitleData = true;
	wanted.TitleDataKeys.assign(GlobalStrings::InitTitleKeys.begin(), GlobalStrings::InitTitleKeys.end());
	return wanted;
}

// The rank's number is put into the key's placeholder and the key is looked up; a rank without a
// text gives an empty name.
std::string RankName(int inRankId)
{
	std::string key = GlobalStrings::RankNameFormat;
	DataParsing::Replace(key, GlobalStrings::Value0, std::to_string(inRankId));
	return TextLocalization::TextBase::GetRaw(key).value_or("");
}

} // namespace

// --- Loading ---

void PfPlayerData::GetUserAccountInfo()
{
	Log::Information("PLAYFAB GetUserAccountInfo");
	const LoadReport report(GlobalStrings::OnGetUserAccountInfoSuccess);
	BackendService::Current().GetPlayerCombinedInfo(
	    {AllOfPlayer()},
	    [report](const CombinedInfoResult& inResult) {
		    // The payload is taken into s_Data before the report is marked as received.
		    OnGetUserAccountInfoSuccess(inResult.InfoResultPayload);
		    report.Received();
		    Log::Information("PLAYFAB GetUserAccountInfoSuccess");
	    },
	    PfBridge::ErrorCallbackOf(report));
}

void PfPlayerData::OnGetUserAccountInfoSuccess(const CombinedInfo& inInfo)
{
	// Must come first: LoadInventory appends, and statistics are set by name, so cards would
	// double and old statistics would survive a second load.
	ClearData();
	s_Data.AccountInfo = inInfo.AccountInfo.value_or(UserAccountInfo());
	s_Data.VirtualCurrency = inInfo.UserVirtualCurrency;
	for (const StatisticValue& statistic : inInfo.PlayerStatistics)
	{
		s_Data.UserStatistics.Set(statistic.StatisticName, statistic);
	}
	LoadInventory(inInfo);
	const PlayerProfile profile = inInfo.PlayerProfile.value_or(PlayerProfile());
	s_Data.UserCountry = CountryOf(profile);
	// Runs after CountryOf because it may replace UserCountry with the country of the device.
	SaveCountry(profile);
	ReadPlayerRecords(inInfo);
	ReadStatistics();
	if (profile.AvatarUrl.empty())
	{
		SavePlayerIcon(GlobalStrings::DefaultPlayerIcon);
	}
	else
	{
		s_Data.PlayerIconIndex = AvatarOf(profile);
	}
	// Needs the records read above, since it sends rank points and the free safe timer to the
	// screens.
	PropagateNewUserData();
	PfGameData::OnGetTitleDataSuccess(inInfo.TitleData, false);
	s_Data.UserDataReceived = true;
}

// Empties collections only; single values keep their old content until a load overwrites them.
void PfPlayerData::ClearData()
{
	s_Data.PlayerInventory.clear();
	s_Data.TokensInventory.Clear();
	s_Data.VirtualCurrency.Clear();
	s_Data.UserStatistics.Clear();
	s_Data.LeaderboardElite.clear();
	s_Data.LeaderboardEliteLastSeason.clear();
}

void PfPlayerData::ReadPlayerRecords(const CombinedInfo& inInfo)
{
	using namespace GlobalStrings;
	// The player's own data and the read-only data are separate maps, so each key must be read
	// from the one that holds it.
	const PlayerRecordReader own(inInfo.UserData);
	const PlayerRecordReader readOnly(inInfo.UserReadOnlyData);

	s_Data.CasualResetVersion = readOnly.Read(CasualRewardVersion, -1);
	// Inside this class the bare name means the cached member, and the qualified one the key. The
	// cached value is the default here, so a missing record leaves it unchanged.
	s_Data.EasyQuickMatchesCount = readOnly.Read(GlobalStrings::EasyQuickMatchesCount, EasyQuickMatchesCount);
	s_Data.SafeSlots = readOnly.Read<std::vector<SafeSlot>>(Safes);
	// Always leaves four slots: with two stored, the third and fourth get Id -1; a fifth would be
	// cut off.
	s_Data.SafeSlots.resize(4, {.Id = -1});
	s_Data.Drilling = readOnly.Read(GlobalStrings::Drilling, ::Drilling{.StartTime = -1, .Id = -1});
	s_Data.RankPoints = {.CurrentPoints = readOnly.Read<int>(GlobalStrings::RankPoints),
	                     .CurrentRankId = readOnly.Read<int>(RankID),
	                     .MaxRankId = readOnly.Read<int>(RankMaxID)};
	// Uses the rank assigned just above. Without a stored old rank, -1 differs from any rank from
	// 0 up, so that rank is reported as new.
	CheckNewRank(own.Read(OldRankID, -1));
	s_Data._seasonRewardCalculated = readOnly.Read(SeasonReward, -1) >= 0;
	s_Data.SeasonWins = readOnly.Read<int>(RankWins);
	s_Data.SeasonTotalGames = readOnly.Read<int>(RankGames);
	s_Data.FreeSafeTimer = readOnly.Read<std::int64_t>(FreeSafeTime);
	s_Data.TutorialPlayed = own.Read<std::int64_t>(GlobalStrings::TutorialPlayed) > 0;
	s_Data.AdvisorCompletion = own.Read(GlobalStrings::AdvisorCompletion, AdvisorCompletion);
	s_Data.IsInWinStreak = AccountRules::IsInWinStreak(readOnly.Read<int>(WinStreak), RankPoints.CurrentRankId);
	s_Data.LockedItems = readOnly.Read<std::vector<std::string>>("LockedItems");
	s_Data.NumLockedPoints = readOnly.Read<int>("NumLockedPoints");
	s_Data.NumLockedPointsSpend = readOnly.Read<int>("NumLockedPointsSpend");
	s_Data.MaxNumLockedPoints = readOnly.Read<int>("MaxNumLockedPoints");
	// A missing or empty record leaves the skins as they were.
	if (const auto skins = readOnly.Read<OrderedMap<SkinsManager::SkinIds>>("Skins"); !skins.IsEmpty())
	{
		s_Data.PlayerSkins.Set(skins);
	}
	s_Data.PlayerPoseIds = readOnly.Read("CharacterPoses", PlayerPoseIds);
	if (const std::optional<Json> statistics = ProfileStatistics::FindDocument(inInfo.UserData))
	{
		ProfileStatistics::Current().SetUpStats(*statistics);
	}
}

// Reports a rank once per change, upwards or downwards. With 4 stored and 5 reached, 5 is reported
// and saved; the next load that reads 5 as the old rank returns early.
void PfPlayerData::CheckNewRank(int inOldRank)
{
	const int rank = RankPoints.CurrentRankId;
	if (rank == inOldRank)
	{
		return;
	}
	Metrics::PlayerRank(rank);
	AppsFlyerManager::RankReached(rank);
	UpdateUserDataRequest request;
	request.Data.Set(GlobalStrings::OldRankID, std::to_string(rank));
	request.Permission = "Private";
	BackendService::Current().UpdateUserData(request, {}, PfBridge::PlayFabErrorCallback);
}

void PfPlayerData::ReadStatistics()
{
	const auto valueOf = [](const char* inName) {
		const StatisticValue* statistic = UserStatistics.Find(inName);
		return statistic != nullptr ? statistic->Value : 0;
	};
	s_Data.DailyVictories = valueOf(GlobalStrings::DailyVictories);
	s_Data.DailyVictoriesSpend = valueOf(GlobalStrings::DailyVictoriesSpend);
	s_Data.VictoriesGlobalCounter = valueOf(GlobalStrings::VictoriesGlobalCounter);
	s_Data.CasualVictoriesCounter = valueOf(GlobalStrings::CasualVictoriesCounter);
}

void PfPlayerData::LoadInventory(const CombinedInfo& inInfo)
{
	// Appends, so callers must empty PlayerInventory and TokensInventory beforehand.
	s_Data.PlayerInventory.insert(PlayerInventory.end(), inInfo.UserInventory.begin(), inInfo.UserInventory.end());
	for (const ItemInstance& instance : PlayerInventory)
	{
		// Only instances from these two catalogue versions become cards; the others stay in
		// PlayerInventory alone.
		if (instance.CatalogVersion != GlobalStrings::Tokens && instance.CatalogVersion != GlobalStrings::TokensCT)
		{
			continue;
		}
		InventoryItem item;
		item.Level = NumberOf(instance.CustomData, GlobalStrings::Level);
		item.Spend = NumberOf(instance.CustomData, GlobalStrings::Spend);
		item.RealTokens = instance.RemainingUses.value_or(0);
		// Spent tokens are counted in the custom data while the instance keeps its full number of
		// uses: 12 uses with 5 spent leave 7.
		item.NumTokens = item.RealTokens - item.Spend;
		item.ItemInstanceId = instance.ItemInstanceId;
		s_Data.TokensInventory.Set(instance.ItemId, item);
	}
}

void PfPlayerData::ReloadInventoryPlayfab()
{
	ReloadInventory(false);
}

void PfPlayerData::ReloadGoods()
{
	ReloadInventory(true);
}

void PfPlayerData::ReloadInventory(bool inIsWithMoney)
{
	CombinedInfoParameters wanted;
	wanted.GetUserInventory = true;
	wanted.GetUserVirtualCurrency = inIsWithMoney;
	ReadAgain(wanted, [inIsWithMoney](const CombinedInfo& inInfo) {
		// Currencies are taken only if they were requested; otherwise the response has none to
		// offer and the cached balances would be lost.
		if (inIsWithMoney)
		{
			s_Data.VirtualCurrency = inInfo.UserVirtualCurrency;
			PropagateNewUserData();
		}
		s_Data.PlayerInventory.clear();
		s_Data.TokensInventory.Clear();
		LoadInventory(inInfo);
		// LoadInventory doesn't set the cards' Token, so they must be linked again before
		// listeners hear of the change.
		ProcessTokens();
		OnInventoryChanged();
	});
}

void PfPlayerData::ReloadAll()
{
	// Loads offers and loadouts. It counts as a write, so `ReadAgain` waits for its response.
	PfGameData::GetLoginData(false);
	ReadAgain(AllOfPlayer(), [](const CombinedInfo& inInfo) {
		OnGetUserAccountInfoSuccess(inInfo);
		// Derived values are computed from the fresh data first; the events come last so that
		// listeners see both.
		Process();
		OnInventoryChanged();
		Messenger<>::Broadcast(Messages::SafesRecalculate);
		OnAllReloaded();
	});
}

void PfPlayerData::ReadAgain(const CombinedInfoParameters& inWanted,
                             const std::function<void(const CombinedInfo&)>& inTake, int inAttempts)
{
	constexpr int MAX_ATTEMPTS = 20;
	const BackendService& backend = BackendService::Current();
	// If a write is still open when the request leaves, the response may or may not contain it, so
	// it can't be relied on.
	const bool isQuiet = backend.OpenWrites() == 0;
	BackendService::Current().GetPlayerCombinedInfo(
	    {inWanted},
	    [=, sent = backend.SentWrites()](const CombinedInfoResult& inResult) {
		    const bool isTrue = isQuiet && BackendService::Current().SentWrites() == sent;
		    // A write sent meanwhile changes the count, say from 7 to 8, and the request is
		    // repeated. Attempts run from 0 to 20, so the 21st response is taken whatever has been
		    // written. A failed request ends the series without calling inTake.
		    if (isTrue || inAttempts >= MAX_ATTEMPTS)
		    {
			    inTake(inResult.InfoResultPayload);
		    }
		    else
		    {
			    ReadAgain(inWanted, inTake, inAttempts + 1);
		    }
	    },
	    PfBridge::PlayFabErrorCallback);
}

// --- Derived data ---

void PfPlayerData::Process()
{
	ProcessTokens();
	CheckLockedTokensInBuilds();
	// Clears the rank points in the cache only. The flag keeps a second Process from doing it
	// again, until the next load sets it anew from the player's record.
	if (PfGameData::SeasonReward && PfGameData::SeasonReward->SeasonReward >= 0 && !s_Data._seasonRewardCalculated)
	{
		s_Data._seasonRewardCalculated = true;
		s_Data.RankPoints = {};
		DataConnector::UpdateData<ReceivedRankPoints>(Messages::RankPointsUpdated, RankPoints);
		PropagateRankName();
	}
	CalculateInfamyUnlock();
	CalculateInfamyDailyReward();
	CreateAdvisorData();
	Log::Information("PLAYFAB PfPlayerData.Process finished");
}

void PfPlayerData::ProcessTokens()
{
	// Collects the known cards in a new map instead of erasing during the loop. The title's
	// TokensData must be loaded by then: if it were empty, every card would be dropped.
	OrderedMap<InventoryItem> known;
	for (auto& [id, item] : s_Data.TokensInventory)
	{
		if (const TokenDataPtr* token = PfGameData::TokensData.Find(id))
		{
			item.Token = *token;
			known.Set(id, item);
		}
	}
	s_Data.TokensInventory = std::move(known);
}

void PfPlayerData::CalculateInfamyUnlock()
{
	// Whole division gives the number of the next item: if an item cost 10 points, 25 spent would
	// give 2. It is -1 when there are no locked items or the maximum is spent.
	const bool hasLeft = !LockedItems.empty() && NumLockedPointsSpend < MaxNumLockedPoints;
	s_Data.NextLockedItem = hasLeft ? NumLockedPointsSpend / AccountRules::INFAMY_POINTS_OF_ITEM : -1;
}

void PfPlayerData::CalculateInfamyDailyReward()
{
	const std::vector<InfamyDailyReward>& rewards = PfGameData::InfamyDailyRewards;
	// Relies on rewards in ascending order of Id. With Ids 1, 3 and 5 and 3 victories spent, the
	// next is 5 and two are unlocked. An empty list counts as completed, with -1 as the next Id.
	const auto next = std::find_if(rewards.begin(), rewards.end(),
	                               [](const InfamyDailyReward& inReward) { return inReward.Id > DailyVictoriesSpend; });
	s_Data.AllDailyRewardsAreCompleted = next == rewards.end();
	s_Data.TotalDailyRewardsUnlocked = static_cast<int>(next - rewards.begin());
	s_Data.NextDailyRewardId = next != rewards.end() ? next->Id : -1;
}

void PfPlayerData::CreateAdvisorData()
{
	const std::vector<std::string>& keys = PfGameData::AdvisorKeys;
	// Without keys, the comparison at the end would be 0 == 0 and mark the advisor as completed.
	if (keys.empty())
	{
		return;
	}
	// The lookup with [] can add a missing key; the size tells whether that happened, and only
	// then is UpdateAdvisorData called.
	const std::size_t before = AdvisorCompletion.Size();
	const auto done = std::count_if(keys.begin(), keys.end(),
	                                [](const std::string& inKey) { return s_Data.AdvisorCompletion[inKey] > 0; });
	if (AdvisorCompletion.Size() != before)
	{
		UpdateAdvisorData();
	}
	// Once completed, it stays so here, even if the title adds keys later.
	s_Data.AdvisorCompleted = AdvisorCompleted || done == static_cast<std::ptrdiff_t>(keys.size());
}

bool PfPlayerData::IsRankedUnlocked()
{
	return VictoriesGlobalCounter >= PfGameData::RankedUnlockVictories;
}

// A currency that the player has no entry for counts as 0.
std::int64_t PfPlayerData::BalanceOf(const char* inCurrency)
{
	const std::int64_t* balance = VirtualCurrency.Find(inCurrency);
	return balance != nullptr ? *balance : 0;
}

// --- Updating the screens ---

void PfPlayerData::PropagateNewUserData()
{
	// A reference into the cache: for a player without a display name, the ID is stored there as
	// his name, not merely shown.
	std::string& name = s_Data.AccountInfo.TitleInfo.DisplayName;
	if (name.empty())
	{
		name = AccountInfo.PlayFabId;
	}
	DataConnector::UpdateData<ReceivedRankPoints>(Messages::RankPointsUpdated, RankPoints);
	PropagateRankName();
	DataConnector::UpdateData<std::int64_t>(Messages::FreeSafeTimer, FreeSafeTimer);
	DataConnector::UpdateData<std::string>(Messages::UserName, name);
	UserInfoHolder::UserName = name;
	UpdateCurrencies();
}

void PfPlayerData::PropagateRankName()
{
	DataConnector::UpdateData<std::string>(Messages::RankPointsStringUpdated, RankName(RankPoints.CurrentRankId));
}

void PfPlayerData::UpdateCurrencies()
{
	// Only currencies present in the map are sent, so a missing one isn't reset to 0 on the
	// screens.
	for (const auto& [code, amount] : VirtualCurrency)
	{
		if (code == GlobalStrings::GoldCode)
		{
			DataConnector::UpdateData<std::int64_t>(Messages::Gold, amount);
		}
		else if (code == GlobalStrings::CashCode)
		{
			DataConnector::UpdateData<std::int64_t>(Messages::Cash, amount);
		}
	}
	OnMoneyChanged();
}

int PfPlayerData::AvatarOf(const PlayerProfile& inProfile)
{
	// The avatar field carries the icon's number as text, not an address: "12" gives icon 12, and
	// a text that is no number gives the default.
	int icon = 0;
	return DataParsing::ParseInt(inProfile.AvatarUrl, icon) ? icon : GlobalStrings::DefaultPlayerIcon;
}

std::string PfPlayerData::CountryOf(const PlayerProfile& inProfile)
{
	// Only the first location counts.
	return inProfile.Locations.empty() ? std::string() : CountryName(inProfile.Locations.front().CountryCode);
}

// Leaderboards show the player's country.
void PfPlayerData::SaveCountry(const PlayerProfile& inProfile)
{
	const std::string& country = engine::Device::Facts().Country;
	const bool isKnown = !inProfile.Locations.empty() && inProfile.Locations.front().CountryCode == country;
	// The device's country wins over the profile's, but only if its code has a known name. With DE
	// in the profile and FR on the device, FR is cached by name and sent as a code. As long as the
	// two differ, each full load sends it again.
	if (!isKnown && !CountryName(country).empty())
	{
		s_Data.UserCountry = CountryName(country);
		UpdateUserDataRequest request;
		request.Data.Set("Country", country);
		BackendService::Current().UpdateUserData(request, {}, PfBridge::PlayFabErrorCallback);
	}
}
