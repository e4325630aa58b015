/*
 * Loads the player's statistics and shows them as a scrollable list. Enabling the component starts
 * a request whose answer updates ProfileStatistics::Current() and the favourites. The statistics
 * are then marked as loaded, which releases the waiting tasks of the overview page, and the rows
 * are rebuilt. This takes two steps: PrepareStatHolders turns the statistics into a list of names
 * and values, and FillGrid creates one row object for each entry. Disabling removes the rows and
 * the mark.
 */
#include "game/menus/profile/PlayerProfileStatsGrid.h"

#include "engine/core/Fields.h"
#include "game/backend/protocol/BackendRecords.h"
#include "game/defs/match/ColorDefs.h"
#include "game/menus/widgets/UiTools.h"

#include <cmath>

namespace
{

const engine::Registration<PlayerProfileStatsGrid> PLAYER_PROFILE_STATS_GRID("PlayerProfileStatsGrid");

using Kind = PlayerProfileStat::StatValueKind;

// Describes a row by a pointer to a member, not by a value. The table can thus be constant, while
// PrepareStatHolders reads the current number through it.
struct NumberRow
{
	const char* NameKey;
	float ProfileStatistics::*Value;
	Kind ValueKind = Kind::Raw;
	bool IsRecord = false; // 0 means never
};

// Rows are created in this order, after the one for the most successful side. A new numeric
// statistic needs only an entry here.
constexpr NumberRow NUMBER_ROWS[] = {
    {"PLAYER_PROFILE_VICTORIES", &ProfileStatistics::m_Victories},
    {"PLAYER_PROFILE_DEFEATS", &ProfileStatistics::m_Defeats},
    {"PLAYER_PROFILE_WIN_STREAK", &ProfileStatistics::m_WinStreak},
    {"PLAYER_PROFILE_KILLS", &ProfileStatistics::m_Kills},
    {"PLAYER_PROFILE_DEATHS", &ProfileStatistics::m_Deaths},
    {"PLAYER_PROFILE_HEADSHOTS", &ProfileStatistics::m_Headshots},
    {"PLAYER_PROFILE_ASSISTANCES", &ProfileStatistics::m_Assistances},
    {"PLAYER_PROFILE_BEST_KILL_STREAK", &ProfileStatistics::m_BestKillStreak, Kind::Multiplier},
    {"PLAYER_PROFILE_RANKED_MATCHES_PLAYED", &ProfileStatistics::m_RankedMatchesPlayed},
    {"PLAYER_PROFILE_CASUAL_MATCHES_PLAYED", &ProfileStatistics::m_CasualMatchesPlayed},
    {"PLAYER_PROFILE_RANKED_MATCHES_UNFINISHED", &ProfileStatistics::m_RankedMatchesUnfinished},
    {"PLAYER_PROFILE_CASUAL_MATCHES_UNFINISHED", &ProfileStatistics::m_CasualMatchesUnfinished},
    {"PLAYER_PROFILE_TIME_PLAYED", &ProfileStatistics::m_TimePlayed, Kind::Time},
    {"PLAYER_PROFILE_EARNED_SAFES", &ProfileStatistics::m_EarnedSafes},
    {"PLAYER_PROFILE_DRILLED_SAFES", &ProfileStatistics::m_DrilledSafes},
    {"PLAYER_PROFILE_JAMMED_SAFES", &ProfileStatistics::m_JammedSafes},
    {"PLAYER_PROFILE_FASTEST_WON_ROUND", &ProfileStatistics::m_FastestWonRound, Kind::Time, true},
    {"PLAYER_PROFILE_ACCURACY", &ProfileStatistics::m_Accuracy, Kind::Percents},
    {"PLAYER_PROFILE_EFFECTIVENESS", &ProfileStatistics::m_Effectiveness},
    {"PLAYER_PROFILE_FASTEST_DRILL", &ProfileStatistics::m_FastestDrill, Kind::Time, true},
    {"PLAYER_PROFILE_EARLY_KILL", &ProfileStatistics::m_FastestKill, Kind::Time, true},
    {"PLAYER_PROFILE_GRENADES_THROWN", &ProfileStatistics::m_GrenadesThrown},
};

// Shown where there is no value yet.
constexpr const char* NO_VALUE = "-";

// The same idea for statistics that are texts. An empty one is shown as NO_VALUE.
struct TextRow
{
	const char* NameKey;
	std::string ProfileStatistics::*Value;
};

constexpr TextRow TEXT_ROWS[] = {
    {"PLAYER_PROFILE_FAVORITE_HEISTER", &ProfileStatistics::m_FavoriteHeister},
    {"PLAYER_PROFILE_FAVORITE_COP", &ProfileStatistics::m_FavoriteCop},
    {"PLAYER_PROFILE_FAVORITE_WEAPON", &ProfileStatistics::m_FavoriteWeapon},
    {"PLAYER_PROFILE_FAVORITE_ABILITY", &ProfileStatistics::m_FavoriteAbility},
};

} // namespace

void PlayerProfileStatsGrid::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ScrollContentTrans", &PlayerProfileStatsGrid::m_ScrollContentTrans);
	outType.Field("m_PlayerProfileStat", &PlayerProfileStatsGrid::m_PlayerProfileStat);
}

PlayerProfileStatsGrid::WinRating PlayerProfileStatsGrid::ComputeWinRating(float inCopWins, float inHeisterWins)
{
	constexpr float ALPHA = 0.75f;
	const bool isCop = inCopWins > inHeisterWins;
	const float all = inCopWins + inHeisterWins;
	engine::Color color = isCop ? ColorDefs::SettingsBlue : ColorDefs::SettingsRed;
	color.A = ALPHA;
	// Also prevents a division by zero. The empty key tells callers that there is no side to name.
	if (all == 0.0f)
	{
		return {0.0f, color, ""}; // without a win there is no better side
	}
	return {(isCop ? inCopWins : inHeisterWins) / all, color,
	        isCop ? "PLAYER_PROFILE_AS_COP" : "PLAYER_PROFILE_AS_HEISTER"};
}

// --- Loading ---

void PlayerProfileStatsGrid::HandleEnabled()
{
	StartTask(LoadDataFromPlayFab());
}

void PlayerProfileStatsGrid::HandleDisabled()
{
	ClearGrid();
	// Makes the overview's tasks wait for the next load instead of taking the old numbers at once.
	ProfileStatistics::Current().m_AreLoaded = false;
}

// If that fails, shows the last known numbers.
engine::Task PlayerProfileStatsGrid::LoadDataFromPlayFab()
{
	engine::Task asking = ProfileStatistics::Ask([this](const UserDataResult& inResult) { ProcessResult(inResult); });
	co_await std::move(asking);
	// Set whether or not the answer held a document. Otherwise a failed request would leave the
	// overview page waiting.
	ProfileStatistics::Current().m_AreLoaded = true;
	// Rows from an earlier fill would otherwise stay and appear twice.
	ClearGrid();
	PrepareStatHolders();
	FillGrid();
}

void PlayerProfileStatsGrid::ProcessResult(const UserDataResult& inResult)
{
	// Without a document the shared statistics keep their values, and the rows are built from
	// those.
	if (const std::optional<Json> document = ProfileStatistics::FindDocument(inResult.Data))
	{
		ProfileStatistics::Current().SetUpStats(*document);
		SetUpFavorites(*document);
	}
}

// --- The rows ---

void PlayerProfileStatsGrid::PrepareStatHolders()
{
	const ProfileStatistics& stats = ProfileStatistics::Current();
	const WinRating rating = ComputeWinRating(stats.m_CopWins, stats.m_HeisterWins);
	// Without a win there is no better side.
	const bool hasWon = stats.m_CopWins + stats.m_HeisterWins != 0.0f;
	// Assigns a new list, so entries from an earlier load are dropped before the others are
	// appended. A rating of 0.75 is stored as 75, since Kind::Percents expects a scaled value.
	m_StatHolders = {{"PLAYER_PROFILE_MOST_SUCCESSFUL_SIDE", std::nearbyint(rating.Rating * 100.0f),
	                  hasWon ? Kind::Percents : Kind::Text, rating.Color, rating.SideKey, NO_VALUE}};
	for (const NumberRow& row : NUMBER_ROWS)
	{
		// For a record such as the fastest drill, 0 seconds means that there is none, so the row
		// shows "-". A 0 in an ordinary row, such as kills, is a real value and is shown as a
		// number.
		const bool isMissing = row.IsRecord && stats.*row.Value == 0.0f;
		m_StatHolders.push_back(
		    {row.NameKey, stats.*row.Value, isMissing ? Kind::Text : row.ValueKind, {}, {}, isMissing ? NO_VALUE : ""});
	}
	for (const TextRow& row : TEXT_ROWS)
	{
		const std::string& value = stats.*row.Value;
		m_StatHolders.push_back({row.NameKey, 0.0f, Kind::Text, {}, {}, !value.empty() ? value : NO_VALUE});
	}
}

void PlayerProfileStatsGrid::FillGrid()
{
	for (const StatHolder& holder : m_StatHolders)
	{
		// The result of GetComponent is dereferenced unchecked, so the row's template must carry a
		// PlayerProfileStat.
		auto& row = *m_PlayerProfileStat.Instantiate(m_ScrollContentTrans.Get())->GetComponent<PlayerProfileStat>();
		// The kind tells which of the holder's two values counts: the string for Kind::Text, the
		// number for the others. It must therefore match the value that PrepareStatHolders filled
		// in.
		if (holder.m_StatValueKind == Kind::Text)
		{
			row.SetStat(holder.m_NameKey, holder.m_StringValue, holder.m_StatValueKind);
		}
		else
		{
			row.SetStat(holder.m_NameKey, holder.m_FloatValue, holder.m_StatValueKind, holder.m_Color,
			            holder.m_AsSideKey);
		}
	}
}

void PlayerProfileStatsGrid::ClearGrid()
{
	// Does nothing if no scroll content is assigned.
	if (m_ScrollContentTrans)
	{
		Ui::Common::UiTools::EmptyList(*m_ScrollContentTrans);
	}
}
