#pragma once

#include "game/backend/player/PlayerRecords.h"
#include "game/backend/player/SkinsManager.h"
#include "game/backend/social/PlayerFriends.h"
#include "game/backend/social/PlayerLeaderboards.h"

// The fields of `PfPlayerData`, which shows each of them to everybody.
struct PlayerFields
{
	// --- Who he is ---
	std::string PlayerId;
	UserAccountInfo AccountInfo;
	std::string LowUserName;
	std::string UserCountry;
	int PlayerIconIndex = 17;
	bool IsNewPlayer = false;
	bool UserDataReceived = false;

	// --- What he owns ---
	OrderedMap<std::int64_t> VirtualCurrency; // by code: "GO" and "CA"
	std::vector<ItemInstance> PlayerInventory;
	OrderedMap<InventoryItem> TokensInventory; // his cards, in the backend's order
	SkinsManager PlayerSkins;
	std::vector<int> PlayerPoseIds;
	std::vector<SafeSlot> SafeSlots;
	::Drilling Drilling;
	std::int64_t FreeSafeTimer = 0; // the backend's milliseconds

	// --- What he has reached ---
	OrderedMap<StatisticValue> UserStatistics;
	ReceivedRankPoints RankPoints;
	int SeasonWins = 0;
	int SeasonTotalGames = 0;
	bool IsInWinStreak = false;
	bool TutorialPlayed = false;
	int EasyQuickMatchesCount = 0;
	int CasualResetVersion = -1;
	int VictoriesGlobalCounter = 0;
	int CasualVictoriesCounter = 0;
	OrderedMap<int> AdvisorCompletion; // above 0 for a step that is done
	bool AdvisorCompleted = false;

	// --- The infamy track and the daily rewards ---
	std::vector<std::string> LockedItems; // in the order of unlocking
	int NumLockedPoints = 0;
	int NumLockedPointsSpend = 0;
	int MaxNumLockedPoints = 0;
	int NextLockedItem = -1; // among the locked ones; -1 when there is none
	int DailyVictories = 0;
	int DailyVictoriesSpend = -1; // the last claimed reward's id
	int NextDailyRewardId = -1;
	int TotalDailyRewardsUnlocked = 0;
	bool AllDailyRewardsAreCompleted = false;

	// --- What he does with his goods ---
	OrderedMap<LoadoutBuildData> LoadoutBuilds; // one a character
	OrderedMap<DailyOfferData> DailyOffers;     // by deal
	std::optional<TempMigrationData> MigrationStatus;
	bool MigrationChecked = false; // the player has read of it

	// --- Others ---
	std::vector<FriendItemInfo> FriendsList; // those online first
	std::vector<FriendRequestInfo> FriendRequestList;
	int CurrentSeasonEliteVersion = -1;
	int ElitePosition = 0;                                       // from 1; -1 while it is being asked
	int OldElitePos = 0;                                         // in the season before
	std::vector<LeaderboardItemInfo> LeaderboardElite;           // the best hundred
	std::vector<LeaderboardItemInfo> LeaderboardEliteLastSeason; // the best three
	std::optional<std::int64_t> CasualResetDate;                 // the backend's milliseconds

	bool _seasonRewardCalculated = false;
};
