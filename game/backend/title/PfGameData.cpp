/*
 * Loads the values that tune the game and answers questions about them. Title data arrives as one
 * text per key; each is parsed on its own and goes into `s_Data` or into the static settings of
 * other classes, so a bad key costs only what depends on it. Login data is the combined result of
 * one cloud script, which is spread over the title and player accounts. The bot functions at the
 * end work on the loaded tables and use built-in ones while those are empty, so they can be called
 * before or without a successful load.
 */
#include "game/backend/title/PfGameData.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/player/PlayFabCharacterInfoSync.h"
#include "game/backend/rules/LevelCosts.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/title/PfGameDataOffline.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/Dates.h"
#include "game/core/text/NumberText.h"
#include "game/core/text/TextValues.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/match/HostLimits.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <algorithm>
#include <set>

using engine::Log;

namespace
{

// Both cost tables are filled for these rarities only; for any other, `CostOfLevel` finds nothing.
constexpr Rarity REAL_RARITIES[] = {Rarity::Standard, Rarity::Rare, Rarity::Epic, Rarity::Legendary};
// The script may fail for a moment.
constexpr int LOGIN_DATA_RETRIES = 2;

// Returns nullopt and logs an error if the key is missing or its text is invalid. Then the old value stays.
template <class T>
std::optional<T> DeserializeTitleData(const PfGameData::TitleData& inData, const char* inKey)
{
	const std::string* text = inData.Find(inKey);
	if (text == nullptr)
	{
		Log::Error("TitleData " + std::string(inKey) + " not found !");
		return std::nullopt;
	}
	try
	{
		return JsonRecord::Parse<T>(*text);
	}
	catch (const JsonError& error)
	{
		Log::Error("TitleData " + std::string(inKey) + ": " + error.what());
		return std::nullopt;
	}
}

template <class T>
void DeserializeTitleData(const PfGameData::TitleData& inData, const char* inKey, T& outValue)
{
	// The text is parsed completely before outValue changes, so an error halfway through cannot
	// leave a mixture of old and new values.
	if (std::optional<T> value = DeserializeTitleData<T>(inData, inKey))
	{
		outValue = std::move(*value);
	}
}

// --- Values that are set in other classes ---

// Without a value, the lobby keeps its default.
void SetLobbyTimeout(int inSeconds)
{
	// 0 and negative numbers count as no value.
	if (inSeconds < 1)
	{
		Log::Information("LobbyTimeout not loaded from PF, using defaults.");
		return;
	}
	LobbyLimits::SetTimeoutTime(static_cast<float>(inSeconds));
	Log::Information("LobbyTimeout loaded from PF: " + std::to_string(inSeconds));
}

void SetGameScore(const GameScore& inScore)
{
	ScoreDefs::SetScore(ScoreDefs::EventType::Kill, inScore.Kill);
	ScoreDefs::SetScore(ScoreDefs::EventType::SafeStandardDrilled, inScore.SafeStandard);
	ScoreDefs::SetScore(ScoreDefs::EventType::SafePremiumDrilled, inScore.SafePremium);
}

void SetInactivity(const std::vector<float>& inLimits)
{
	// The two numbers are told apart only by their position, so a list of any other length is
	// refused as a whole. Fractions are cut off below: 30.9 becomes 30.
	if (inLimits.size() != 2)
	{
		Log::Error("InactivitySettings must have 2 numbers, not {}", inLimits.size());
		return;
	}
	try
	{
		InactivityLimits::SetInactivityValues(static_cast<int>(inLimits[0]), static_cast<int>(inLimits[1]));
	}
	catch (const std::exception& error)
	{
		Log::Error("{}: {}", GlobalStrings::InactivitySettings, error.what());
	}
}

} // namespace

// --- Title data ---

void PfGameData::GetTitleData()
{
	const LoadReport report("GetTitleData");
	KeysRequest request;
	request.Keys.assign(GlobalStrings::InitTitleKeys.begin(), GlobalStrings::InitTitleKeys.end());
	BackendService::Current().GetTitleData(
	    request,
	    [report](const TitleDataResult& inResult) {
		    // false, because this function has its own report and completes it on the next line.
		    OnGetTitleDataSuccess(inResult.Data, false);
		    report.Received();
	    },
	    PfBridge::ErrorCallbackOf(report));
}

void PfGameData::OnGetTitleDataSuccess(const TitleData& inData, bool inIsSendingMessage)
{
	using namespace GlobalStrings;
	// With true, the report is made here, for callers that already hold the data and do not report
	// the load themselves.
	const std::optional<LoadReport> report =
	    inIsSendingMessage ? std::optional<LoadReport>("GetTitleData") : std::nullopt;
	if (const auto chars =
	        DeserializeTitleData<std::vector<PreferredChar>>(inData, PreferredCharWeaponsAndPassiveAbilities))
	{
		SetPreferredChar(*chars);
	}
	// The leading `::` selects the record type. The same name also exists as a key in
	// `GlobalStrings` and as a member of this class.
	if (const auto characters = DeserializeTitleData<std::vector<::BaseCharData>>(inData, GlobalStrings::BaseCharData))
	{
		SetBaseCharData(*characters);
	}
	DeserializeTitleData(inData, GlobalStrings::SeasonGoldReward, s_Data.SeasonGoldReward);
	DeserializeTitleData(inData, GlobalStrings::SafesData, s_Data.SafesData);
	// `DrillTime` is in hours: 3 becomes 10,800,000 ms. The product is always made from
	// `DrillTime`, so running this again over old safes, when the key was missing, changes
	// nothing.
	for (SafeData& safe : s_Data.SafesData)
	{
		constexpr std::int64_t HOUR = 3'600'000;
		safe.DrillTimeMs = safe.DrillTime * HOUR;
	}
	DeserializeTitleData(inData, GlobalStrings::RankPoints, s_Data.RankPoints);
	DeserializeTitleData(inData, GlobalStrings::RankIdBotsLevel, s_Data.RankIdBotsLevel);
	DeserializeTitleData(inData, GlobalStrings::ACVBotsLevel, s_Data.ACVBotsLevel);
	DeserializeTitleData(inData, GlobalStrings::BotsBoost, s_Data.BotsBoost);
	DeserializeTitleData(inData, GlobalStrings::RankStars, s_Data.RankStars);
	DeserializeTitleData(inData, GlobalStrings::AdvisorKeys, s_Data.AdvisorKeys);
	DeserializeTitleData(inData, GlobalStrings::InfamyDailyReward, s_Data.InfamyDailyRewards);
	DeserializeTitleData(inData, GlobalStrings::RankedUnlockVictories, s_Data.RankedUnlockVictories);
	if (const auto initial = DeserializeTitleData<::InitialData>(inData, GlobalStrings::InitialData))
	{
		s_Data.InitialItems = initial->Initial;
	}
	if (const auto rarity = DeserializeTitleData<::CashRarity>(inData, GlobalStrings::CashRarity))
	{
		// The cost tables are calculated from the rarities' start values, so they are read only
		// together with a valid `CashRarity`. Without it, the old costs stay as well.
		SetCashRarity(inData, *rarity);
	}
	if (const auto settings = DeserializeTitleData<TitleGameSettings>(inData, GlobalStrings::GameSettings))
	{
		s_Data.GameSettings = *settings;
		SetLobbyTimeout(settings->LobbyTimeoutSecs);
	}
	if (const auto score = DeserializeTitleData<::GameScore>(inData, GlobalStrings::GameScore))
	{
		SetGameScore(*score);
	}
	if (const auto limits = DeserializeTitleData<std::vector<float>>(inData, InactivitySettings))
	{
		SetInactivity(*limits);
	}
	DeserializeTitleData(inData, GlobalStrings::LatestPublishedNewsId, s_Data.LatestPublishedNewsId);
	DeserializeTitleData(inData, CdnLocTextIdKey, s_Data.CdnLocalizationTextId);
	if (report)
	{
		report->Received();
	}
}

void PfGameData::SetPreferredChar(const std::vector<PreferredChar>& inChars)
{
	// All three stores are emptied first, so that a character that is no longer in the list does
	// not keep its old weapon or ability. They are filled again from the same list below.
	s_Data.PreferedCharConfigs.Clear();
	WeaponDefs::ClearPreferredWeapons();
	AbilityDefs::ClearPassiveAbilities();
	for (const PreferredChar& character : inChars)
	{
		s_Data.PreferedCharConfigs.Set(character.Name, character);
		LevelStats::SetPassiveMax(static_cast<int>(character.PreferredAbilityValue));
		PlayFabCharacterInfoItem info;
		info.m_Name = character.Name;
		info.m_PreferredAbility = character.PreferredAbility;
		info.m_PreferredAbilityValue = character.PreferredAbilityValue;
		info.m_PreferredWeapon = engine::EnumName(character.PreferredWeapon);
		info.m_PreferredWeaponDamageMultiplier = character.DamageMultiplier;
		PlayFabCharacterInfoSync::AssignPreferredWeaponInfo(info);
		PlayFabCharacterInfoSync::AssignPreferredPassiveAbilityInfo(info);
	}
}

void PfGameData::SetBaseCharData(const std::vector<::BaseCharData>& inData)
{
	// `front()` needs at least one element. An empty list keeps the old values; of a longer one,
	// only the first element counts.
	if (inData.empty())
	{
		Log::Error("BaseCharData is empty");
		return;
	}
	s_Data.BaseCharData = inData.front();
	LevelStats::SetCharData(BaseCharData.HpIncreasePerLevel, BaseCharData.HP, BaseCharData.Level);
	// The increase is a fraction, the multiplier includes the whole: 0.1 becomes 1.1. It is
	// calculated here and replaces whatever the record held.
	s_Data.BaseCharData.HPMult = BaseCharData.HpIncreasePerLevel + 1.0f;
}

void PfGameData::SetCashRarity(const TitleData& inData, const CashRarity& inRarity)
{
	// Set before the costs and regardless of whether their keys are valid.
	LevelStats::SetRarity(inRarity.Standard, inRarity.Rare, inRarity.Epic, inRarity.Legendary);
	if (const auto cards = DeserializeTitleData<std::vector<int>>(inData, GlobalStrings::CardsCosts))
	{
		SetCardCosts(inRarity, *cards);
	}
	if (const auto cash = DeserializeTitleData<std::vector<int>>(inData, GlobalStrings::CashCosts))
	{
		SetCashCosts(inRarity, *cash);
	}
}

// nullopt means that the table has no cost for this level and rarity, which callers can tell from
// a cost of 0.
std::optional<int> PfGameData::CostOfLevel(const Costs& inCosts, int inLevel, Rarity inRarity)
{
	const auto level = inCosts.find(inLevel);
	if (level == inCosts.end())
	{
		return {};
	}
	const auto cost = level->second.find(inRarity);
	return cost != level->second.end() ? std::optional(cost->second) : std::nullopt;
}

void PfGameData::SetCardCosts(const CashRarity& inRarity, const std::vector<int>& inCosts)
{
	// The totals are built by adding, so they must start empty; otherwise a second load of the
	// same data would double them.
	s_Data.MaxCardCost.clear();
	for (int level = 1; level <= static_cast<int>(inCosts.size()); ++level)
	{
		// Levels count from 1, unlike the indices of inCosts. The row is emptied because a rarity
		// without a cost at this level is skipped below and would keep its old entry.
		s_Data.CardsCost[level].clear();
		for (const Rarity rarity : REAL_RARITIES)
		{
			if (const auto cards = LevelCosts::Cards(inCosts, inRarity.StartOf(rarity), level))
			{
				s_Data.CardsCost[level][rarity] = *cards;
				// The sum over all levels: costs of 10, 20 and 30 cards give 60.
				s_Data.MaxCardCost[rarity] += *cards;
			}
		}
	}
}

void PfGameData::SetCashCosts(const CashRarity& inRarity, const std::vector<int>& inCosts)
{
	for (int level = 1; level <= static_cast<int>(inCosts.size()); ++level)
	{
		s_Data.CashCosts[level].clear();
		for (const Rarity rarity : REAL_RARITIES)
		{
			// As with the cards, a rarity for which there is no cost at this level gets no entry.
			// No total is kept for cash.
			if (const auto cash = LevelCosts::Cash(inCosts, inRarity.StartOf(rarity), level))
			{
				s_Data.CashCosts[level][rarity] = *cash;
			}
		}
	}
}

// --- Login data ---

namespace
{

// The results of several functions. Each is read on its own, so that an invalid one does not affect the others.
void TakeLoginData(const LoginData& inData)
{
	// Catches only `JsonError`; the remaining parts are still read after one.
	const auto read = [](const char* inName, const auto& inTake) {
		try
		{
			inTake();
		}
		catch (const JsonError& error)
		{
			Log::Error("Login data, " + std::string(inName) + ": " + error.what());
		}
	};
	read("GetServerTimeMS", [&] {
		const Json* time = inData.GetServerTimeMS.Find("Time");
		ServerTime clock;
		JsonRecord::Read(time != nullptr ? *time : Json(), clock.Time);
		// The local time is taken together with the server's, so that the two form a pair. The
		// clock is stored last: if reading throws, the previous pair stays intact.
		clock.ClientTime = ServerTime::LocalTimeMs();
		WritableAccount::Title.ServerTime = clock;
	});
	read("CheckSeason", [&] {
		// -1: no reward. 0 would be one.
		SeasonRewardClass season{.SeasonReward = -1};
		JsonRecord::Read(inData.CheckSeason, season);
		WritableAccount::Title.SeasonReward = season;
	});
	read("GetRandomTables", [&] { JsonRecord::Read(inData.GetRandomTables, WritableAccount::Title.RandTables); });
	WritableAccount::Player.LowUserName = inData.LowUserName;
	read("GetPlayerLoadoutsClient", [&] { PfPlayerData::ProcessGetPlayerLoadouts(inData.GetPlayerLoadoutsClient); });
	read("GetDailyOffers", [&] { PfPlayerData::ProcessGetDailyOffers(inData.GetDailyOffers); });
}

void RequestLoginData(const LoadReport& inReport, int inRetries)
{
	const CloudScriptRequest request{"GetLoginData", Json::Object(), true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [inReport, inRetries](const CloudScriptResult& inResult) {
		    // The script can run without an error and still refuse, by returning an object with an
		    // `Error` member. Both cases are retried.
		    const bool isRefused = inResult.FunctionResult.Find("Error") != nullptr;
		    if (!inResult.Error && !isRefused)
		    {
			    LoginData data;
			    JsonRecord::Read(inResult.FunctionResult, data);
			    TakeLoginData(data);
			    inReport.Received();
			    return;
		    }
		    // inRetries starts at 0, so with a limit of 2 the script is called at most three
		    // times. The same report is passed on and is completed only by the last call. Errors
		    // of the request itself go to the error callback below and are not retried here.
		    if (inRetries < LOGIN_DATA_RETRIES)
		    {
			    RequestLoginData(inReport, inRetries + 1);
			    return;
		    }
		    Log::Error("Error: " + (inResult.Error ? inResult.Error->Error + ", " + inResult.Error->StackTrace
		                                           : "GetLoginData is refused"));
		    PfBridge::PerformError();
		    inReport.Failed();
	    },
	    PfBridge::ErrorCallbackOf(inReport));
}

} // namespace

void PfGameData::GetLoginData(bool inIsFirstUse)
{
	if (inIsFirstUse)
	{
		WritableAccount::Player.LoadoutBuilds.Clear(); // the player may have switched accounts
		// Runs beside the login data and is not part of its report, so the load does not wait for
		// it. A time that cannot be parsed is stored as 0.
		BackendService::Current().GetTime(
		    [](const TimeResult& inResult) { s_Data.StartServerTime = Dates::Parse(inResult.Time).value_or(0); },
		    PfBridge::PlayFabErrorCallback);
	}
	RequestLoginData(LoadReport("GetLoginData"), 0);
}

void PfGameData::GetRandomTables()
{
	const LoadReport report("GetRandomTables");
	const CloudScriptRequest request{"GetRandomTables", {}, true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [report](const CloudScriptResult& inResult) {
		    if (inResult.Error)
		    {
			    Log::Error("Error: " + inResult.Error->Error + ", " + inResult.Error->StackTrace);
			    report.Failed();
			    return;
		    }
		    // Emptied first, so that nothing from the old tables remains where the new result has
		    // no value. After a script error the old tables are kept.
		    s_Data.RandTables = {};
		    JsonRecord::Read(inResult.FunctionResult, s_Data.RandTables);
		    report.Received();
	    },
	    PfBridge::ErrorCallbackOf(report));
}

// --- Bots ---

namespace
{

// Returns the value of the first row whose range contains inReference.
template <class Number>
std::optional<Number> FindInRows(const std::vector<std::vector<Number>>& inRows, int inReference, std::size_t inIndex)
{
	const auto reference = static_cast<Number>(inReference);
	for (const std::vector<Number>& row : inRows)
	{
		// Columns 0 and 1 are the range, with both ends included. The size check covers them too,
		// because the callers ask for column 2 or higher. If ranges overlap, the first row wins.
		if (row.size() > inIndex && row[0] <= reference && reference <= row[1])
		{
			return row[inIndex];
		}
	}
	return std::nullopt;
}

template <class Rows>
const Rows& OrOffline(const Rows& inRows, const Rows& inOffline, const char* inKey)
{
	static std::set<std::string> told; // log once, not for every bot
	// `insert` reports true only the first time a key is added, which limits the warning to one
	// for each key.
	if (inRows.empty() && told.insert(inKey).second)
	{
		Log::Warning(std::string(inKey) + " was never loaded, using the built-in values");
	}
	return inRows.empty() ? inOffline : inRows;
}

int GetLevelOfRank(int inRankId, std::size_t inIndex)
{
	const auto& rows =
	    OrOffline(PfGameData::RankIdBotsLevel, PfGameDataOffline::RankIdBotsLevel(), GlobalStrings::RankIdBotsLevel);
	// The game's built-in table has no row for the highest elite rank.
	const auto& row = rows[static_cast<std::size_t>(std::clamp(inRankId, 0, static_cast<int>(rows.size()) - 1))];
	// A row that is too short gives level 1, the same fallback as for casual victories that fit no
	// row.
	return row.size() > inIndex ? row[inIndex] : 1;
}

int GetLevelCasual(int inVictories, std::size_t inIndex)
{
	const auto& rows =
	    OrOffline(PfGameData::ACVBotsLevel, PfGameDataOffline::ACVBotsLevel(), GlobalStrings::ACVBotsLevel);
	return FindInRows(rows, inVictories, inIndex).value_or(1);
}

int GetBotLevel(int inReferenceLevel, std::size_t inIndex)
{
	constexpr std::size_t LEVELS_IN_ROW = 2; // after the two columns of the range
	// In the regular mode inReferenceLevel is a rank and the row holds just the levels. In other
	// modes it is a number of victories and the range comes first: with a row of 10, 19, 4, 6, 12
	// victories give 4 as the low level and 6 as the high one.
	return GameDefs::GameMode::ModeType() == GameDefs::GameMode::GameModeType::Regular
	           ? GetLevelOfRank(inReferenceLevel, inIndex)
	           : GetLevelCasual(inReferenceLevel, LEVELS_IN_ROW + inIndex);
}

} // namespace

int PfGameData::GetLevelLow(int inReferenceLevel)
{
	return GetBotLevel(inReferenceLevel, 0);
}

int PfGameData::GetLevelHigh(int inReferenceLevel)
{
	return GetBotLevel(inReferenceLevel, 1);
}

float PfGameData::GetBoostMultiplier(int inAccumulatedVictories)
{
	const auto& rows = OrOffline(BotsBoost, PfGameDataOffline::BotsBoost(), GlobalStrings::BotsBoost);
	// Column 2 follows the range: a row of 0, 4, 0.5 gives 0.5 for 3 victories. Victories outside
	// all rows give 0.
	return FindInRows(rows, inAccumulatedVictories, 2).value_or(0.0f);
}
