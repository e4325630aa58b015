#pragma once

#include "game/backend/player/PlayerActions.h"
#include "game/backend/player/PlayerLoadouts.h"
#include "game/backend/player/PlayerRecords.h"
#include "game/backend/player/SkinsManager.h"
#include "game/backend/social/PlayerFriends.h"
#include "game/backend/social/PlayerLeaderboards.h"

// All that the backend knows of the player who is logged in. Each load brings it anew; screens and match read it here.
class PfPlayerData : public PlayerLoadouts, public PlayerActions, public PlayerFriends, public PlayerLeaderboards
{
public:
	// --- Who he is ---
	static inline std::string PlayerId;
	static inline UserAccountInfo AccountInfo;
	static inline std::string LowUserName;
	static inline std::string UserCountry;
	static inline int PlayerIconIndex = 17;
	static inline bool IsNewPlayer = false;
	static inline bool UserDataReceived = false;

	// --- What he owns ---
	static inline OrderedMap<std::int64_t> VirtualCurrency; // by code: "GO" and "CA"
	static inline std::vector<ItemInstance> PlayerInventory;
	static inline OrderedMap<InventoryItem> TokensInventory; // his cards, in the backend's order
	static inline SkinsManager PlayerSkins;
	static inline std::vector<int> PlayerPoseIds;
	static inline std::vector<SafeSlot> SafeSlots;
	static inline ::Drilling Drilling;
	static inline std::int64_t FreeSafeTimer = 0; // the backend's milliseconds
	// Cards or their levels have changed.
	static inline engine::Event<> OnInventoryChanged;

	// --- What he has reached ---
	static inline OrderedMap<StatisticValue> UserStatistics;
	static inline ReceivedRankPoints RankPoints;
	static inline int SeasonWins = 0;
	static inline int SeasonTotalGames = 0;
	static inline bool IsInWinStreak = false;
	static inline bool TutorialPlayed = false;
	static inline int EasyQuickMatchesCount = 0;
	static inline int CasualResetVersion = -1;
	static inline int VictoriesGlobalCounter = 0;
	static inline int CasualVictoriesCounter = 0;
	static inline OrderedMap<int> AdvisorCompletion; // above 0 for a step that is done
	static inline bool AdvisorCompleted = false;

	// --- The infamy track and the daily rewards ---
	static inline std::vector<std::string> LockedItems; // in the order of unlocking
	static inline int NumLockedPoints = 0;
	static inline int NumLockedPointsSpend = 0;
	static inline int MaxNumLockedPoints = 0;
	static inline int NextLockedItem = -1; // among the locked ones; -1 when there is none
	static inline int DailyVictories = 0;
	static inline int DailyVictoriesSpend = -1; // the last claimed reward's id
	static inline int NextDailyRewardId = -1;
	static inline int TotalDailyRewardsUnlocked = 0;
	static inline bool AllDailyRewardsAreCompleted = false;

	// --- Loading ---
	static void GetUserAccountInfo();
	// After all answers of a load.
	static void Process();
	static void ClearData();
	// Only the cards.
	static void ReloadInventoryPlayfab();
	// The inventory and the money.
	static void ReloadGoods();
	// After the backend has refused what was already done here: all that is his, offers included.
	static void ReloadAll();
	// Screens that show more than cards and money fill themselves again.
	static inline engine::Event<> OnAllReloaded;

	// --- What follows from the data ---
	// Links the cards to the title's; those that it no longer has are dropped.
	static void ProcessTokens();
	static void CalculateInfamyUnlock();
	static void CalculateInfamyDailyReward();
	static void CreateAdvisorData();
	static bool IsRankedUnlocked();

	// To the screens, after each change.
	static void PropagateNewUserData();
	// Again after a change of the language.
	static void PropagateRankName();
	static void UpdateCurrencies();

	// Of anybody's profile. Whoever has no icon has the usual one; profiles may be without a place.
	static int AvatarOf(const PlayerProfile& inProfile);
	static std::string CountryOf(const PlayerProfile& inProfile);

private:
	static void OnGetUserAccountInfoSuccess(const CombinedInfo& inInfo);
	static void LoadInventory(const CombinedInfo& inInfo);
	static void ReloadInventory(bool inIsWithMoney);
	// What he does meanwhile must not be taken back by an answer that does not know of it.
	static void ReadAgain(const CombinedInfoParameters& inWanted,
	                      const std::function<void(const CombinedInfo&)>& inTake, int inAttempts = 0);
	static void ReadPlayerRecords(const CombinedInfo& inInfo);
	static void CheckNewRank(int inOldRank);
	static void ReadStatistics();
	static void SaveCountry(const PlayerProfile& inProfile);

	static inline bool _seasonRewardCalculated = false;
};
