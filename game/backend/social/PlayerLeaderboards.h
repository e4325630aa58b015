#pragma once

#include "game/backend/protocol/DataRecords.h"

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

// The elite leaderboard, whose seasons are versions of one statistic; part of `PfPlayerData`.
class PlayerLeaderboards
{
public:
	static void GetCasualResetTime();
	// The player's own positions in this season and the last.
	static void GetLeaderboardAround();
	// `EliteLeaderboardReceived` or `EliteLeaderboardFailed` reports the result.
	static void GetLeaderboardTop();
	static void GetLeaderboardTopSeason();
};
