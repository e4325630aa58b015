#pragma once

#include <string>

// Reports to analytics what happens to the player at this machine. Only clients report; nothing is sent yet.
class Metrics
{
public:
	using Text = std::string;

	// The numbers travel from the server, the names are the events' own.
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
	static void MatchStart(const Text& /*inMatchId*/, int /*inPlayerCount*/, const Text& /*inMatchType*/) {}
	static void MatchEnd(const Text& /*inMatchId*/, int /*inPlayerCount*/, const Text& /*inMatchType*/,
	                     int /*inMatchScore*/, const Text& /*inWinningFaction*/)
	{
	}
	static void RoundStart(const Text& /*inMatchId*/, const Text& /*inRoundId*/, const Text& /*inMapId*/,
	                       int /*inPlayerCount*/)
	{
	}
	static void RoundEnd(const Text& /*inMatchId*/, const Text& /*inRoundId*/, const Text& /*inMapId*/,
	                     int /*inPlayerCount*/, const Text& /*inWinningFaction*/, const Text& /*inFactionTeam1*/,
	                     const Text& /*inFactionTeam2*/, int /*inScoreTeam1*/, int /*inScoreTeam2*/)
	{
	}
	static void TutorialStep(int /*inStep*/, const Text& /*inName*/) {}

	// --- The way into it ---
	static void StartButtonPressed(const Text& /*inGameMode*/, bool /*inIsWithFriends*/) {}
	static void MatchmakerEnd(const Text& /*inGameMode*/, const Text& /*inReason*/, int /*inSeconds*/) {}
	static void PrelobbyJoined(const Text& /*inLobbyId*/, const Text& /*inType*/) {}
	static void PrelobbySent(const Text& /*inLobbyId*/, const Text& /*inType*/, int /*inPlayerCount*/) {}

	// --- Start-up and menus ---
	static void FirstLoadingStarted() {}
	static void SecondLoadingStarted() {}
	static void AllDataloaded() {}
	static void MainMenuLoading() {}
	static void AccountScreenEnter() {}
	static void AccountScreenExit() {}
	static void AdvisorPopup(const Text& /*inAdvisorType*/, const Text& /*inEventType*/) {}
	static void PlayerSettings(const Text& /*inName*/, const Text& /*inState*/) {}
	static void PlayerDeviceInfo() {}

	// --- What the player owns ---
	static void AddCurrency(const Text& /*inCurrency*/, float /*inAmount*/, const Text& /*inType*/,
	                        const Text& /*inItemId*/)
	{
	}
	static void SpendCurrency(const Text& /*inCurrency*/, float /*inAmount*/, const Text& /*inType*/,
	                          const Text& /*inItemId*/)
	{
	}
	static void PlayerItem(const Text& /*inItemId*/, int /*inLevel*/, const Text& /*inAction*/,
	                       const Text& /*inOrigin*/)
	{
	}
	// Before the catalogue is there.
	static void PlayerNewItem(const Text& /*inItemId*/, int /*inLevel*/, const Text& /*inAction*/,
	                          const Text& /*inOrigin*/)
	{
	}
	static void ItemLevel(int /*inLevel*/, const Text& /*inItemId*/) {}
	static void PlayerRank(int /*inRankId*/) {}
	static void SafeAcquired(const Text& /*inType*/, int /*inDrillTimer*/, const Text& /*inOrigin*/) {}
	static void SafeOpened(int /*inSafeType*/, const Text& /*inOrigin*/, int /*inSlotId*/) {}
	static void PurchaseDailyCard(const Text& /*inCurrency*/, float /*inAmount*/, const Text& /*inCardId*/,
	                              float /*inCardCount*/)
	{
	}
	static void PurchaseDailyOffer(const Text& /*inCurrency*/, float /*inCost*/, const Text& /*inReward*/,
	                               float /*inCardCount*/)
	{
	}
};
