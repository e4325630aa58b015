#pragma once

#include "game/backend/services/CommunityRecords.h"

#include <map>

struct LeaderboardItemInfo
{
	int Position = 0; // from 0
	std::string PlayerName;
	int AvatarIndex = 0;
	int StatisticValue = 0;
	std::string Country;
	std::map<std::string, ProfileStatistic> OtherStatistics; // the latest of each name
};

// The elite ladder, whose seasons are versions of one statistic: what of `PfPlayerData` has to do with it.
class PlayerLeaderboards
{
public:
	static inline int CurrentSeasonEliteVersion = -1;
	static inline int ElitePosition = 0;                                       // from 1; -1 while it is being asked
	static inline int OldElitePos = 0;                                         // in the season before
	static inline std::vector<LeaderboardItemInfo> LeaderboardElite;           // the best hundred
	static inline std::vector<LeaderboardItemInfo> LeaderboardEliteLastSeason; // the best three
	static inline std::optional<std::int64_t> CasualResetDate;                 // the backend's milliseconds

	static void GetCasualResetTime();
	// The player's own places.
	static void GetLeaderboardAround();
	// `EliteLeaderboardReceived` or `EliteLeaderboardFailed` tell of the end.
	static void GetLeaderboardTop();
	static void GetLeaderboardTopSeason();
};
