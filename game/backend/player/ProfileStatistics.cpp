/*
 * Fetches the player's statistics from the backend, checks that they are complete and turns them
 * into numbers to show. Ask hands the raw result to a callback; FindDocument picks the record
 * under PlayfabStatKey, parses it and lets CheckFields reject it if a name is missing; SetUpStats
 * then fills the fields and derives two ratios. Callers chain these steps themselves. The table
 * COUNTERS drives both the check and the reading, so the two can't drift apart.
 */
#include "game/backend/player/ProfileStatistics.h"

#include "engine/core/Log.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"

#include <algorithm>
#include <cmath>

namespace
{

// Ties a name in the JSON document to the member that receives its number.
struct Counter
{
	const char* Field;
	float ProfileStatistics::*Place;
};

// The names are those of the stored document and may differ from the members: "BestWinStreak"
// fills m_WinStreak. A new row also makes its field mandatory, so FindDocument then rejects
// documents that lack it.
constexpr Counter COUNTERS[] = {
    {"Victories", &ProfileStatistics::m_Victories},
    {"Defeats", &ProfileStatistics::m_Defeats},
    {"BestWinStreak", &ProfileStatistics::m_WinStreak},
    {"Kills", &ProfileStatistics::m_Kills},
    {"Deaths", &ProfileStatistics::m_Deaths},
    {"CopsWin", &ProfileStatistics::m_CopWins},
    {"HeisterWin", &ProfileStatistics::m_HeisterWins},
    {"Headshots", &ProfileStatistics::m_Headshots},
    {"Assistances", &ProfileStatistics::m_Assistances},
    {"BestKillStreak", &ProfileStatistics::m_BestKillStreak},
    {"MatchesPlayedRanked", &ProfileStatistics::m_RankedMatchesPlayed},
    {"MatchesPlayedCasual", &ProfileStatistics::m_CasualMatchesPlayed},
    {"MatchesUnfinishedRanked", &ProfileStatistics::m_RankedMatchesUnfinished},
    {"MatchesUnfinishedCasual", &ProfileStatistics::m_CasualMatchesUnfinished},
    {"SecondsPlayed", &ProfileStatistics::m_TimePlayed},
    {"EarnedSafes", &ProfileStatistics::m_EarnedSafes},
    {"DrilledSafes", &ProfileStatistics::m_DrilledSafes},
    {"JammedSafes", &ProfileStatistics::m_JammedSafes},
    {"FastestWonRound", &ProfileStatistics::m_FastestWonRound},
    {"FastestDrill", &ProfileStatistics::m_FastestDrill},
    {"FastestKill", &ProfileStatistics::m_FastestKill},
    {"GrenadesThrown", &ProfileStatistics::m_GrenadesThrown},
};
// Required like the counters, but without a member of their own in the table. The two bullet
// counts only feed m_Accuracy.
constexpr const char* OTHER_FIELDS[] = {
    "BulletsHit",    "BulletsMissed",          "FavoriteWeaponHeister",   "FavoriteWeaponEnforcer",
    "FavoriteArmor", "FavoriteAbilityHeister", "FavoriteAbilityEnforcer", "FavoriteCharacter"};

// A field that is missing or has no number counts as 0. Rounding happens in double: 2.5 becomes 2
// and 3.5 becomes 4. A float holds whole numbers exactly only up to 16,777,216; larger ones may
// lose their last digits.
float WholeNumber(const Json& inDocument, const char* inField)
{
	const Json* field = inDocument.Find(inField);
	const double value = field != nullptr ? field->Number().value_or(0.0) : 0.0;
	return static_cast<float>(std::nearbyint(value)); // rounds halves to even
}

} // namespace

ProfileStatistics& ProfileStatistics::Current()
{
	static ProfileStatistics statistics;
	return statistics;
}

// The callback is taken by value so that it lives in the coroutine while the request is pending; a
// reference could outlive its target.
engine::Task ProfileStatistics::Ask(std::function<void(const UserDataResult&)> inOnResult)
{
	const auto answer = std::make_shared<PlayFabGetUserDataResult>();
	const PendingAction<UserDataResult> action(answer);
	BackendService::Current().GetUserData({{PlayfabStatKey}}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	// The answer may be read only after this wait, when one of the two callbacks has run.
	co_await isOver;
	if (answer->m_IsSuccessful)
	{
		inOnResult(*answer->m_ActionResult);
	}
}

std::optional<Json> ProfileStatistics::FindDocument(const OrderedMap<UserDataRecord>& inUserData)
{
	const UserDataRecord* record = inUserData.Find(PlayfabStatKey);
	std::optional<Json> document = record != nullptr ? Json::Parse(record->Value) : std::nullopt;
	// Valid JSON that isn't an object, such as a bare 5, counts as no statistics and is not
	// logged.
	if (!document || document->As<Json::Object>() == nullptr)
	{
		return {};
	}
	if (!CheckFields(*document))
	{
		engine::Log::Error("Missing field in Stats dictionary!");
		return {};
	}
	return document;
}

bool ProfileStatistics::CheckFields(const Json& inDocument)
{
	const auto has = [&inDocument](const char* inField) { return inDocument.Find(inField) != nullptr; };
	return std::all_of(std::begin(OTHER_FIELDS), std::end(OTHER_FIELDS), has) &&
	       std::all_of(std::begin(COUNTERS), std::end(COUNTERS),
	                   [&has](const Counter& inCounter) { return has(inCounter.Field); });
}

void ProfileStatistics::SetUpStats(const Json& inDocument)
{
	for (const Counter& counter : COUNTERS)
	{
		this->*counter.Place = WholeNumber(inDocument, counter.Field);
	}
	// 30 hits and 90 misses make 120 bullets and an accuracy of 25. Without bullets it is 0, which
	// avoids dividing by zero.
	const float hit = WholeNumber(inDocument, "BulletsHit");
	const float bullets = hit + WholeNumber(inDocument, "BulletsMissed");
	m_Accuracy = bullets != 0.0f ? hit / bullets * 100.0f : 0.0f;
	// Uses the values that the loop above has just set. 10 kills and 4 deaths give 2.5; without
	// deaths the result is 0, however many kills there are.
	m_Effectiveness = m_Deaths != 0.0f ? m_Kills / m_Deaths : 0.0f;
}
