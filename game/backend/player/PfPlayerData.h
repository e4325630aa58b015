#pragma once

#include "game/backend/player/PlayerActions.h"
#include "game/backend/player/PlayerFields.h"
#include "game/backend/player/PlayerLoadouts.h"

#include <functional>

struct CombinedInfo;
struct CombinedInfoParameters;

// Cached backend data of the logged-in player. Each load replaces it; menus and match read it here.
class PfPlayerData : public PlayerLoadouts, public PlayerActions, public PlayerFriends, public PlayerLeaderboards
{
	friend struct WritableAccount;
	static inline PlayerFields s_Data;

public:
	// --- Identity ---
	static constexpr const auto& PlayerId = s_Data.PlayerId;
	static constexpr const auto& AccountInfo = s_Data.AccountInfo;
	static constexpr const auto& LowUserName = s_Data.LowUserName;
	static constexpr const auto& UserCountry = s_Data.UserCountry;
	static constexpr const auto& PlayerIconIndex = s_Data.PlayerIconIndex;
	static constexpr const auto& IsNewPlayer = s_Data.IsNewPlayer;
	static constexpr const auto& UserDataReceived = s_Data.UserDataReceived;

	// --- Inventory ---
	static constexpr const auto& VirtualCurrency = s_Data.VirtualCurrency;
	static constexpr const auto& PlayerInventory = s_Data.PlayerInventory;
	static constexpr const auto& TokensInventory = s_Data.TokensInventory;
	static constexpr const auto& PlayerSkins = s_Data.PlayerSkins;
	static constexpr const auto& PlayerPoseIds = s_Data.PlayerPoseIds;
	static constexpr const auto& SafeSlots = s_Data.SafeSlots;
	static constexpr const auto& Drilling = s_Data.Drilling;
	static constexpr const auto& FreeSafeTimer = s_Data.FreeSafeTimer;

	// --- Progress ---
	static constexpr const auto& UserStatistics = s_Data.UserStatistics;
	static constexpr const auto& RankPoints = s_Data.RankPoints;
	static constexpr const auto& SeasonWins = s_Data.SeasonWins;
	static constexpr const auto& SeasonTotalGames = s_Data.SeasonTotalGames;
	static constexpr const auto& IsInWinStreak = s_Data.IsInWinStreak;
	static constexpr const auto& TutorialPlayed = s_Data.TutorialPlayed;
	static constexpr const auto& EasyQuickMatchesCount = s_Data.EasyQuickMatchesCount;
	static constexpr const auto& CasualResetVersion = s_Data.CasualResetVersion;
	static constexpr const auto& VictoriesGlobalCounter = s_Data.VictoriesGlobalCounter;
	static constexpr const auto& CasualVictoriesCounter = s_Data.CasualVictoriesCounter;
	static constexpr const auto& AdvisorCompletion = s_Data.AdvisorCompletion;
	static constexpr const auto& AdvisorCompleted = s_Data.AdvisorCompleted;

	// --- The infamy track and the daily rewards ---
	static constexpr const auto& LockedItems = s_Data.LockedItems;
	static constexpr const auto& NumLockedPoints = s_Data.NumLockedPoints;
	static constexpr const auto& NumLockedPointsSpend = s_Data.NumLockedPointsSpend;
	static constexpr const auto& MaxNumLockedPoints = s_Data.MaxNumLockedPoints;
	static constexpr const auto& NextLockedItem = s_Data.NextLockedItem;
	static constexpr const auto& DailyVictories = s_Data.DailyVictories;
	static constexpr const auto& DailyVictoriesSpend = s_Data.DailyVictoriesSpend;
	static constexpr const auto& NextDailyRewardId = s_Data.NextDailyRewardId;
	static constexpr const auto& TotalDailyRewardsUnlocked = s_Data.TotalDailyRewardsUnlocked;
	static constexpr const auto& AllDailyRewardsAreCompleted = s_Data.AllDailyRewardsAreCompleted;

	// --- Loadouts, offers and migration ---
	static constexpr const auto& LoadoutBuilds = s_Data.LoadoutBuilds;
	static constexpr const auto& DailyOffers = s_Data.DailyOffers;
	static constexpr const auto& MigrationStatus = s_Data.MigrationStatus;
	static constexpr const auto& MigrationChecked = s_Data.MigrationChecked;

	// --- Friends and leaderboards ---
	static constexpr const auto& FriendsList = s_Data.FriendsList;
	static constexpr const auto& FriendRequestList = s_Data.FriendRequestList;
	static constexpr const auto& CurrentSeasonEliteVersion = s_Data.CurrentSeasonEliteVersion;
	static constexpr const auto& ElitePosition = s_Data.ElitePosition;
	static constexpr const auto& OldElitePos = s_Data.OldElitePos;
	static constexpr const auto& LeaderboardElite = s_Data.LeaderboardElite;
	static constexpr const auto& LeaderboardEliteLastSeason = s_Data.LeaderboardEliteLastSeason;
	static constexpr const auto& CasualResetDate = s_Data.CasualResetDate;

	// Cards or their levels have changed.
	static inline engine::Event<> OnInventoryChanged;

	// --- Loading ---
	static void GetUserAccountInfo();
	// Call it after all responses of a load.
	static void Process();
	static void ClearData();
	// Reloads only the cards.
	static void ReloadInventoryPlayfab();
	// Reloads the inventory and the currencies.
	static void ReloadGoods();
	// Rollback: reloads all data of the player, offers included, after the backend has refused a change that was
	// already applied locally.
	static void ReloadAll();
	// Screens that show more than cards and currencies must refresh.
	static inline engine::Event<> OnAllReloaded;

	// --- Derived data ---
	// Links the cards to the title's card data, and drops those that the title no longer has.
	static void ProcessTokens();
	static void CalculateInfamyUnlock();
	static void CalculateInfamyDailyReward();
	static void CreateAdvisorData();
	static bool IsRankedUnlocked();
	static std::int64_t BalanceOf(const char* inCurrency);

	// Updates the screens. Call it after each change.
	static void PropagateNewUserData();
	// Call it again after a change of the language.
	static void PropagateRankName();
	static void UpdateCurrencies();
	// Raised after currency updates. Prices are coloured by whether the player can afford them.
	static inline engine::Event<> OnMoneyChanged;

	// For the profile of any player. Without an icon AvatarOf returns the default one; without a location CountryOf
	// returns an empty string.
	static int AvatarOf(const PlayerProfile& inProfile);
	static std::string CountryOf(const PlayerProfile& inProfile);

private:
	static void OnGetUserAccountInfoSuccess(const CombinedInfo& inInfo);
	static void LoadInventory(const CombinedInfo& inInfo);
	static void ReloadInventory(bool inIsWithMoney);
	// Repeats the request if the player has changed something meanwhile: a response from before that change would undo
	// it.
	static void ReadAgain(const CombinedInfoParameters& inWanted,
	                      const std::function<void(const CombinedInfo&)>& inTake, int inAttempts = 0);
	static void ReadPlayerRecords(const CombinedInfo& inInfo);
	static void CheckNewRank(int inOldRank);
	static void ReadStatistics();
	static void SaveCountry(const PlayerProfile& inProfile);
};
