#pragma once

#include "game/backend/protocol/CommunityRecords.h"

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
	static void GetCasualResetTime();
	// The player's own places.
	static void GetLeaderboardAround();
	// `EliteLeaderboardReceived` or `EliteLeaderboardFailed` tell of the end.
	static void GetLeaderboardTop();
	static void GetLeaderboardTopSeason();
};
