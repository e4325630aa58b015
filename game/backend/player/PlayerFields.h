#pragma once

#include "game/backend/player/PlayerRecords.h"
#include "game/backend/player/SkinsManager.h"
#include "game/backend/social/PlayerFriends.h"
#include "game/backend/social/PlayerLeaderboards.h"

// The fields of `PfPlayerData`, which gives read-only access to them.
struct PlayerFields
{
	// --- Identity ---
	std::string PlayerId;
	UserAccountInfo AccountInfo;
	std::string LowUserName;
	std::string UserCountry;
	int PlayerIconIndex = 17;
	bool IsNewPlayer = false;
	bool UserDataReceived = false;

	// --- Inventory ---
	OrderedMap<std::int64_t> VirtualCurrency; // by code: "GO" and "CA"
	std::vector<ItemInstance> PlayerInventory;
	OrderedMap<InventoryItem> TokensInventory; // cards, in the backend's order
	SkinsManager PlayerSkins;
	std::vector<int> PlayerPoseIds;
	std::vector<SafeSlot> SafeSlots;
	::Drilling Drilling;
	std::int64_t FreeSafeTimer = 0; // backend time in milliseconds

	// --- Progress ---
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
	int NextLockedItem = -1; // index into LockedItems; -1 when all are unlocked
	int DailyVictories = 0;
	int DailyVictoriesSpend = -1; // the last claimed reward's id
	int NextDailyRewardId = -1;
	int TotalDailyRewardsUnlocked = 0;
	bool AllDailyRewardsAreCompleted = false;

	// --- Loadouts, offers and migration ---
	OrderedMap<LoadoutBuildData> LoadoutBuilds; // one per character
	OrderedMap<DailyOfferData> DailyOffers;     // by deal ID
	std::optional<TempMigrationData> MigrationStatus;
	bool MigrationChecked = false; // the player has seen the notice

	// --- Friends and leaderboards ---
	std::vector<FriendItemInfo> FriendsList; // online friends first
	std::vector<FriendRequestInfo> FriendRequestList;
	int CurrentSeasonEliteVersion = -1;
	int ElitePosition = 0;                                       // from 1; -1 while loading
	int OldElitePos = 0;                                         // last season
	std::vector<LeaderboardItemInfo> LeaderboardElite;           // top 100
	std::vector<LeaderboardItemInfo> LeaderboardEliteLastSeason; // top 3
	std::optional<std::int64_t> CasualResetDate;                 // backend time in milliseconds

	bool _seasonRewardCalculated = false;
};
