/*
 * Requests the weekly casual reset time, the player's own elite places and the top rows, and
 * stores the answers in `WritableAccount::Player`. Each call returns at once; the results arrive
 * in callbacks, and messages go out after the values are stored. The elite requests depend on
 * `CurrentSeasonEliteVersion`, which `GetLeaderboardAround` stores when its version query is
 * answered, so the top lists need that answer first. The own places are stored counted from 1,
 * while the rows of the top lists keep the backend's count from 0.
 */
#include "game/backend/social/PlayerLeaderboards.h"

#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/text/Dates.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>
#include <iterator>

namespace
{

constexpr const char* ELITE_POINTS = "ElitePoints";

std::optional<int> FindOwnPosition(const LeaderboardResult& inResult)
{
	const auto own =
	    std::find_if(inResult.Leaderboard.begin(), inResult.Leaderboard.end(), [](const LeaderboardEntry& inEntry) {
		    return inEntry.PlayFabId == PfPlayerData::AccountInfo.PlayFabId;
	    });
	// The backend counts from 0, so an entry at position 0 gives place 1. Without a row of this
	// player the result is nullopt, and the callers then leave the stored place alone.
	return own != inResult.Leaderboard.end() ? std::optional(own->Position + 1) : std::nullopt;
}

LeaderboardRequest OwnPositionRequest(int inVersion)
{
	return {.StatisticName = ELITE_POINTS, .StartPosition = 0, .MaxResultsCount = 1, .Version = inVersion};
}

LeaderboardItemInfo MakeRow(const LeaderboardEntry& inEntry)
{
	LeaderboardItemInfo row{.Position = inEntry.Position,
	                        .PlayerName = inEntry.DisplayName,
	                        .AvatarIndex = PfPlayerData::AvatarOf(inEntry.Profile),
	                        .StatisticValue = inEntry.StatValue,
	                        .Country = PfPlayerData::CountryOf(inEntry.Profile),
	                        .OtherStatistics = {}};
	for (const ProfileStatistic& statistic : inEntry.Profile.Statistics)
	{
		// A profile can list one statistic in several versions. `try_emplace` does not overwrite,
		// so the comparison below decides: versions 3, 5, 4 leave 5 in the map, and of two equal
		// versions the first stays.
		const auto [present, isNew] = row.OtherStatistics.try_emplace(statistic.Name, statistic);
		if (!isNew && statistic.Version > present->second.Version)
		{
			present->second = statistic;
		}
	}
	return row;
}

// outRows and inMessage are used when the answer arrives, so both must outlive the request; the
// callers pass fields of the static account and constants. The old rows stay until an answer
// succeeds.
void GetTop(int inVersion, int inCount, std::vector<LeaderboardItemInfo>& outRows, const char* inMessage,
            BackendService::OnError inOnError)
{
	const auto take = [&outRows, inMessage](const LeaderboardResult& inResult) {
		outRows.clear();
		std::transform(inResult.Leaderboard.begin(), inResult.Leaderboard.end(), std::back_inserter(outRows), MakeRow);
		std::stable_sort(
		    outRows.begin(), outRows.end(),
		    [](const LeaderboardItemInfo& inA, const LeaderboardItemInfo& inB) { return inA.Position < inB.Position; });
		// Sent after the rows are filled and sorted, because listeners read them on this message.
		// Its text tells the current season from the last.
		Messenger<std::string>::Broadcast(Messages::EliteLeaderboardReceived, inMessage);
	};
	BackendService::Current().GetLeaderboard(
	    {.StatisticName = ELITE_POINTS, .StartPosition = 0, .MaxResultsCount = inCount, .Version = inVersion}, take,
	    std::move(inOnError));
}

} // namespace

void PlayerLeaderboards::GetCasualResetTime()
{
	const LoadReport report(GlobalStrings::OnGetUserAccountInfoSuccess);
	// The reset time comes with any result of this statistic, so one row is enough.
	BackendService::Current().GetLeaderboard(
	    {.StatisticName = GlobalStrings::WeekCasualVictories, .StartPosition = 0, .MaxResultsCount = 1, .Version = {}},
	    [report](const LeaderboardResult& inResult) {
		    WritableAccount::Player.CasualResetDate =
		        inResult.NextReset ? Dates::Parse(*inResult.NextReset) : std::nullopt;
		    report.Received();
	    },
	    PfBridge::ErrorCallbackOf(report));
}

void PlayerLeaderboards::GetLeaderboardAround()
{
	// -1 stands for no known place, so that a place from an earlier load does not remain if the
	// player is not ranked now.
	WritableAccount::Player.ElitePosition = -1;
	const LoadReport report(GlobalStrings::OnGetUserAccountInfoSuccess);
	const auto takePlace = [report](const LeaderboardResult& inResult) {
		if (const std::optional<int> place = FindOwnPosition(inResult))
		{
			WritableAccount::Player.ElitePosition = *place;
			DataConnector::UpdateData<int>(Messages::ElitePositionUpdated, PfPlayerData::ElitePosition);
		}
		report.Received();
	};
	BackendService::Current().GetPlayerStatisticVersions(
	    {ELITE_POINTS},
	    [report, takePlace](const StatisticVersionsResult& inResult) {
		    if (inResult.StatisticVersions.empty())
		    {
			    // Without a version there is no season to ask about. This still counts as a
			    // finished load, not as a failure.
			    report.Received();
			    return;
		    }
		    // The last entry is taken as the current season. It is stored before the requests
		    // below, which read it.
		    WritableAccount::Player.CurrentSeasonEliteVersion = inResult.StatisticVersions.back().Version;
		    BackendService::Current().GetLeaderboardAroundPlayer(
		        OwnPositionRequest(PfPlayerData::CurrentSeasonEliteVersion), takePlace,
		        PfBridge::ErrorCallbackOf(report));
		    // Version 0 has no season before it; version 4 asks for version 3. This request is
		    // outside the report, so the load can finish without it, and if it fails the old place
		    // stays.
		    if (PfPlayerData::CurrentSeasonEliteVersion >= 1)
		    {
			    BackendService::Current().GetLeaderboardAroundPlayer(
			        OwnPositionRequest(PfPlayerData::CurrentSeasonEliteVersion - 1),
			        [](const LeaderboardResult& inOld) {
				        WritableAccount::Player.OldElitePos =
				            FindOwnPosition(inOld).value_or(PfPlayerData::OldElitePos);
			        },
			        PfBridge::PlayFabErrorCallback);
		    }
	    },
	    PfBridge::ErrorCallbackOf(report));
}

void PlayerLeaderboards::GetLeaderboardTop()
{
	constexpr int ROWS = 100;
	GetTop(PfPlayerData::CurrentSeasonEliteVersion, ROWS, WritableAccount::Player.LeaderboardElite,
	       GlobalStrings::CurrentLeaderboardMsg, [](const BackendError& inError) {
		       PfBridge::PlayFabErrorCallback(inError);
		       Messenger<>::Broadcast(Messages::EliteLeaderboardFailed);
	       });
}

void PlayerLeaderboards::GetLeaderboardTopSeason()
{
	constexpr int ROWS = 3;
	GetTop(PfPlayerData::CurrentSeasonEliteVersion - 1, ROWS, WritableAccount::Player.LeaderboardEliteLastSeason,
	       GlobalStrings::LastSeasonLeaderboardMsg, PfBridge::PlayFabErrorCallback);
}
