/*
 * Fills the profile's overview page: the player ID with its copy button, two rank icons, the more
 * successful side and a short list of statistics. Both components start a task whenever they are
 * enabled, and that task waits until ProfileStatistics::Current() is marked as loaded.
 * PlayerProfileStatsGrid sets that mark after its own request and clears it when it is disabled,
 * so these labels depend on the grid being enabled too. PlayerProfileOverviewStats can also fill
 * its labels directly from a backend document, without the shared statistics.
 */
#include "game/menus/profile/PlayerProfileOverview.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/protocol/BackendRecords.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/TextValues.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/profile/PlayerProfileStatsGrid.h"
#include "game/menus/settings/SettingsWidgets.h"
#include "game/menus/widgets/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace
{

const engine::Registration<PlayerProfileOverview> PLAYER_PROFILE_OVERVIEW("PlayerProfileOverview");
const engine::Registration<PlayerProfileOverviewStats> PLAYER_PROFILE_OVERVIEW_STATS("PlayerProfileOverviewStats");

using DataParsing::FloatToText;

} // namespace

// --- The player ---

void PlayerProfileOverview::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CopyButton", &PlayerProfileOverview::m_CopyButton);
	outType.Field("m_PlayerIDText", &PlayerProfileOverview::m_PlayerIDText);
	outType.Field("m_CurrentSeasonImage", &PlayerProfileOverview::m_CurrentSeasonImage);
	outType.Field("m_SeasonHighImage", &PlayerProfileOverview::m_SeasonHighImage);
	outType.Field("m_MostSuccessfulSideText", &PlayerProfileOverview::m_MostSuccessfulSideText);
	outType.Field("m_AsSideText", &PlayerProfileOverview::m_AsSideText);
	outType.Field("m_AsSideLocalizedText", &PlayerProfileOverview::m_AsSideLocalizedText);
	outType.Field("m_Slider", &PlayerProfileOverview::m_Slider);
	outType.Field("m_IconSlider", &PlayerProfileOverview::m_IconSlider);
	outType.Field("m_RankIcons", &PlayerProfileOverview::m_RankIcons);
}

void PlayerProfileOverview::HandleStarted()
{
	m_CopyButton->m_Button->OnClicked.Add(this, &PlayerProfileOverview::CopyClicked);
	m_PlayerIDText->SetText(UserInfoHolder::CurrentClientPlayFabId);
}

void PlayerProfileOverview::HandleEnabled()
{
	// Started on every enable rather than once in HandleStarted, so ranks and wins that changed in
	// the meantime show up when the page is opened again.
	StartTask(SetUpOverview());
}

void PlayerProfileOverview::CopyClicked()
{
	engine::Log::Information("Copy Player ID clicked.");
	engine::Input::SetClipboard(UserInfoHolder::CurrentClientPlayFabId);
	m_CopyButton->SetUpButton();
}

// The rank icons come from PfPlayerData and are set before the wait. Only the side needs the
// loaded statistics, so its widgets keep their former state until then.
engine::Task PlayerProfileOverview::SetUpOverview()
{
	// Goes from rank ID to rank entry to that entry's category, which is the index into
	// m_RankIcons. Several ranks can share an icon this way. The vector's at() throws if the
	// category has no icon.
	const auto iconOf = [this](int inRankId) {
		const RankPoint& rank = PfGameData::RankPoints.at(static_cast<std::size_t>(inRankId));
		return m_RankIcons.at(static_cast<std::size_t>(rank.RankCat));
	};
	m_CurrentSeasonImage->SetSprite(iconOf(PfPlayerData::RankPoints.CurrentRankId));
	m_SeasonHighImage->SetSprite(iconOf(PfPlayerData::RankPoints.MaxRankId));
	const ProfileStatistics& stats = ProfileStatistics::Current();
	// The condition reads the flag through a reference, so it sees the change that the grid makes
	// later. The wins are read after the wait for the same reason: before it they could still be
	// those of an earlier load.
	engine::Until isLoaded([&stats] { return stats.m_AreLoaded; });
	co_await isLoaded;
	SetMostSuccesfulSide(stats.m_CopWins, stats.m_HeisterWins);
}

// With 30 wins as cop and 10 as heister, the rating is 30 / 40 = 0.75, the text shows 75, and the
// slider stands at 10 / 40 = 0.25, because it measures the heisters' share and not that of the
// better side.
void PlayerProfileOverview::SetMostSuccesfulSide(float inCopWins, float inHeisterWins)
{
	const PlayerProfileStatsGrid::WinRating rating = PlayerProfileStatsGrid::ComputeWinRating(inCopWins, inHeisterWins);
	m_AsSideText->SetColor(rating.Color);
	m_MostSuccessfulSideText->SetText(FloatToText(std::nearbyint(rating.Rating * 100.0f)) + GlobalStrings::Pgt);
	const float all = inCopWins + inHeisterWins;
	const bool hasWon = all != 0.0f; // otherwise there is no better side
	if (hasWon)
	{
		// Without a win the rating's key is empty, so the text keeps its old key and is hidden
		// below instead.
		m_AsSideLocalizedText->SetKey(rating.SideKey);
	}
	m_AsSideText->Holder().SetActive(hasWon);
	m_MostSuccessfulSideText->Holder().SetActive(hasWon);
	// The check avoids dividing by zero. Without wins the slider rests in the middle and favours
	// neither side.
	const float share = hasWon ? inHeisterWins / all : 0.5f;
	m_Slider->SetValue(share);
	// A share of 0.95 puts the bar at 0.95 but the icon at 0.9, so the icon doesn't reach the ends
	// of its track.
	m_IconSlider->SetValue(std::clamp(share, 0.1f, 0.9f));
}

// --- The statistics ---

void PlayerProfileOverviewStats::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Victories", &PlayerProfileOverviewStats::m_Victories);
	outType.Field("m_Defeats", &PlayerProfileOverviewStats::m_Defeats);
	outType.Field("m_EarnedSafes", &PlayerProfileOverviewStats::m_EarnedSafes);
	outType.Field("m_MatchesPlayed", &PlayerProfileOverviewStats::m_MatchesPlayed);
	outType.Field("m_MatchesUnfinished", &PlayerProfileOverviewStats::m_MatchesUnfinished);
	outType.Field("m_TimePlayed", &PlayerProfileOverviewStats::m_TimePlayed);
}

void PlayerProfileOverviewStats::HandleEnabled()
{
	StartTask(SetUpOverview());
}

engine::Task PlayerProfileOverviewStats::SetUpOverview()
{
	const ProfileStatistics& stats = ProfileStatistics::Current();
	engine::Until isLoaded([&stats] { return stats.m_AreLoaded; });
	// Reading the numbers before this point could show those of an earlier load, or none.
	co_await isLoaded;
	m_Victories->SetText(FloatToText(stats.m_Victories));
	m_Defeats->SetText(FloatToText(stats.m_Defeats));
	m_EarnedSafes->SetText(FloatToText(stats.m_EarnedSafes));
	// The statistics keep ranked and casual matches apart, while this page shows one total: 12
	// ranked and 30 casual matches give 42. The unfinished ones are added up in the same way.
	m_MatchesPlayed->SetText(FloatToText(stats.m_RankedMatchesPlayed + stats.m_CasualMatchesPlayed));
	m_MatchesUnfinished->SetText(FloatToText(stats.m_RankedMatchesUnfinished + stats.m_CasualMatchesUnfinished));
	m_TimePlayed->SetText(PlayerProfileStat::FormatTime(stats.m_TimePlayed));
}

engine::Task PlayerProfileOverviewStats::LoadDataFromPlayFab()
{
	// The callback captures this component, which therefore has to exist until the answer has been
	// handled.
	engine::Task asking = ProfileStatistics::Ask([this](const UserDataResult& inResult) { ProcessResult(inResult); });
	co_await std::move(asking);
}

// Tests only that the fields exist, not their types. ProcessResult dereferences the results of
// Find without a check, so a field that it reads must also be listed here.
bool PlayerProfileOverviewStats::CheckFields(const Json& inDocument)
{
	constexpr const char* FIELDS[] = {"Victories",     "Defeats",       "Kills",        "Deaths",
	                                  "MatchesPlayed", "SecondsPlayed", "DrilledSafes", "JammedSafes"};
	return std::all_of(std::begin(FIELDS), std::end(FIELDS),
	                   [&inDocument](const char* inField) { return inDocument.Find(inField) != nullptr; });
}

void PlayerProfileOverviewStats::ProcessResult(const UserDataResult& inResult)
{
	const UserDataRecord* record = inResult.Data.Find(ProfileStatistics::PlayfabStatKey);
	// A missing record and text that can't be parsed both end up as an empty optional, so the one
	// test below covers them. The labels then stay as they were.
	const std::optional<Json> document = record != nullptr ? Json::Parse(record->Value) : std::nullopt;
	if (!document || !CheckFields(*document))
	{
		return;
	}
	// This document has no earned safes and unfinished matches. Their labels show kills and deaths instead.
	m_Victories->SetText(document->Find("Victories")->ToText());
	m_Defeats->SetText(document->Find("Defeats")->ToText());
	m_EarnedSafes->SetText(document->Find("Kills")->ToText());
	m_MatchesUnfinished->SetText(document->Find("Deaths")->ToText());
	m_MatchesPlayed->SetText(document->Find("MatchesPlayed")->ToText());
	// A value that isn't a number counts as 0 seconds, and fractions are cut off: 90.7 becomes 90.
	m_TimePlayed->SetText(PlayerProfileStat::FormatTime(
	    static_cast<float>(std::trunc(document->Find("SecondsPlayed")->Number().value_or(0.0)))));
}
