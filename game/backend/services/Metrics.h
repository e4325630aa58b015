#pragma once

#include <string>

struct BackendError;
struct OpenedSafeData;
class Json;

// Analytics (telemetry) events of the local player. Only clients send them; what only the server knows arrives through
// `ServerMetrics`.
class Metrics
{
public:
	using Text = std::string;

	// The server sends these numbers, and the names are the names of the events: change neither.
	enum class CustomEventTypes : int
	{
		none = 0,
		player_economy = 1,
		player_item = 2,
		safe_acquired = 3,
		player_rank = 4,
		item_level = 5,
		safe_opened = 6,
		player_kill = 7,
		lobby_ended = 8,
		match_start = 9,
		match_end = 10,
		round_start = 11,
		round_end = 12,
		player_round_start = 13,
		player_round_end = 14,
		ability_used = 15,
		player_match_start = 16,
		player_match_end = 17,
		points_earned = 18,
		tutorial_step = 19,
		player_death = 20,
		advisor_popup = 21,
		PlayWithFriends_prelobbyjoined = 22,
		PlayWithFriends_prelobbysent = 23,
		player_device = 24,
		player_dailycard_purchase = 25,
		player_dailyoffer_purchase = 26,
		matchmaker_ended = 27,
		loading_time = 28,
		matchmaker_started = 29,
		player_Settings = 30,
		account_screen_enter = 31,
		account_screen_exit = 32
	};

	// --- The match ---
	static void PlayerKill(const Text& inTargetEntityId, const Text& inTargetLevel, const Text& inPlayerLevel,
	                       int inWeaponLevel, const Text& inWeaponId, int inTargetWeaponLevel,
	                       const Text& inTargetWeaponId, const Text& inEntityType, const Text& inMatchId,
	                       const Text& inRoundId);
	static void PlayerDeath(const Text& inVictimEntityId, int inVictimLevel, const Text& inKillerType,
	                        const Text& inKillerEntityId, int inKillerLevel, int inVictimWeaponLevel,
	                        const Text& inVictimWeaponId, int inKillerWeaponLevel, const Text& inKillerWeaponId,
	                        const Text& inMatchId, const Text& inRoundId);
	static void LobbyEnded(const Text& inGameMode, const Text& inReason, float inSeconds);

	// The player's equipment at the start of a round.
	struct Loadout
	{
		Text Character;
		int CharacterLevel = 0;
		Text Mask;
		Text Ability;
		int AbilityLevel = 0;
		Text Armor;
		int ArmorLevel = 0;
		Text Primary;
		int PrimaryLevel = 0;
		Text Secondary;
		int SecondaryLevel = 0;
		Text Throw;
		int ThrowLevel = 0;
	};
	static void PlayerRoundStart(const Text& inRoundId, const Text& inFaction, const Text& inMatchId, int inPlayerCount,
	                             int inPlayerNumber, const Loadout& inLoadout);
	static void PlayerRoundEnd(const Text& inRoundId, const Text& inFaction, const Text& inMatchId, int inPlayerCount,
	                           int inPlayerNumber, const Text& inWinner);
	static void AbilityUsed(const Text& inAbility, const Text& inRoundId, const Text& inMatchId);
	static void PlayerMatch(const Text& inFaction, const Text& inMatchId, const Text& inLobbyId);
	static void PlayerMatchEnd(const Text& inFaction, const Text& inMatchId, const Text& inWinner);
	static void PointsEarned(float inPoints, const Text& inOrigin);
	static void TutorialStep(int inStep, const Text& inName);

	// --- The match as a whole, on the server: at most logged, no events are sent ---
	static void MatchStart(const Text& inMatchId, int inPlayerCount, const Text& inMatchType);
	static void MatchEnd(const Text& inMatchId, int inPlayerCount, const Text& inMatchType, int inMatchScore,
	                     const Text& inWinningFaction);
	static void RoundStart(const Text& inMatchId, const Text& inRoundId, const Text& inMapId, int inPlayerCount);
	static void RoundEnd(const Text& inMatchId, const Text& inRoundId, const Text& inMapId, int inPlayerCount,
	                     const Text& inWinningFaction, const Text& inFactionTeam1, const Text& inFactionTeam2,
	                     int inScoreTeam1, int inScoreTeam2);

	// --- Matchmaking ---
	static void StartButtonPressed(const Text& inGameMode, bool inIsWithFriends);
	static void MatchmakerEnd(const Text& inGameMode, const Text& inReason, int inSeconds);
	static void PrelobbyJoined(const Text& inLobbyId, const Text& inType);
	static void PrelobbySent(const Text& inLobbyId, const Text& inType, int inPlayerCount);

	// --- Start-up and menus ---
	// The time from the first loading scene to the first menu is measured.
	static void FirstLoadingStarted();
	static void SecondLoadingStarted();
	static void MainMenuLoading();
	static void AllDataloaded();
	static void AccountScreenEnter();
	static void AccountScreenExit();
	static void AdvisorPopup(const Text& inAdvisorType, const Text& inEventType);
	static void PlayerDeviceInfo();

	// --- Inventory and progress ---
	static void AddCurrency(const Text& inCurrency, float inAmount, const Text& inType, const Text& inItemId);
	static void SpendCurrency(const Text& inCurrency, float inAmount, const Text& inType, const Text& inItemId);
	static void PlayerEconomy(const Text& inSource, const Text& inCurrency, float inAmount, const Text& inTransaction);
	static void PlayerItem(const Text& inItemId, int inLevel, const Text& inAction, const Text& inOrigin);
	// For items received before the catalogue is loaded. They are sent by `AllDataloaded`.
	static void PlayerNewItem(const Text& inItemId, int inLevel, const Text& inAction, const Text& inOrigin);
	static void CheckOpenedSafeItems(const OpenedSafeData& inSafe);
	static void ItemLevel(int inLevel, const Text& inItemId);
	static void PlayerRank(int inRankId);
	static void SafeOpened(int inSafeType, const Text& inOrigin, int inSlotId);
	static void PurchaseDailyOffer(const Text& inCurrency, float inCost, const Text& inReward, float inCardCount);

	// The catalogue ID for an item's name. Returns the name itself if the catalogue has no such item.
	static Text GetTokenDataTokenId(const Text& inItemId);

	// All events are sent by this. inFields may be null. Does nothing on a server.
	static void LogCustomEvent(CustomEventTypes inType, Json inFields);
	static void PlayFabMetricErrorCallback(const BackendError& inError);

	// --- Not called yet ---
	static void PlayerSettings(const Text& inName, const Text& inState);
	static void RegisterUserId(const Text& /*inId*/) {}
	static void SafeAcquired(const Text& inType, int inDrillTimer, const Text& inOrigin);
	static void PurchaseDailyCard(const Text& inCurrency, float inAmount, const Text& inCardId, float inCardCount);

private:
	static inline bool _hasPassedFirstLoading = false; // measuring the time to the main menu
	static inline double _firstLoadingTimer = 0.0;     // real time
	static inline bool _isValidPlayfab = false;        // also send events to the external analytics
	static inline bool s_HasLoggedError = false;       // about lost events, in this match
};
