#pragma once

#include "engine/core/Event.h"
#include "game/backend/player/PlayerRecords.h"

struct CloudScriptResult;

// The player's actions on their inventory and account; part of `PfPlayerData`. Optimistic updates: each action changes
// the local data at once, and the backend decides later. If it refuses, the player is told and all data is reloaded.
// Screens offer only what is allowed.
class PlayerActions
{
public:
	// The backend has refused an action. The player is told, and all their data is being reloaded.
	static inline engine::Event<> OnRefused;

	// --- Cards ---
	// Pays inGold instead of inCashPaidByGold of the price in cash.
	static void UpgradeItem(const std::string& inItemId, std::int64_t inGold, std::int64_t inCashPaidByGold);
	// Gives the next item of the infamy track. A character comes with their first weapons and ability.
	static void GiveUnlockedItem(const std::string& inItemId);
	static void ClaimInfamyUnlock();

	// --- Safes ---
	static void StartADrill(int inSlotId);
	static void FinishDrilling();
	static void OpenFreeSafe();
	static void SubstractFreeSafeTime(); // for one free safe
	static void PurchaseSafeShop(int inSafeId, int inCost);
	static void PurchaseSafeSlot(int inSlotId, int inCost); // opens it before its time

	// --- Prizes and offers ---
	static void Earn(const std::string& inCurrency, std::int64_t inAmount);
	static void CountCasualVictory();
	static void SetCasualVictories(int inTotal, int inWeek);
	static void SetCasualResetVersion(int inVersion); // last week whose reward was claimed
	static void GetSeasonReward(int inGold);
	static void ClaimCasualReward();
	static void ClaimInfamyPrize();
	static void ProcessGetDailyOffers(const Json& inResult);
	static void PurchaseDailyOffer(const DailyOffer& inOffer, int inCost);
	static void PurchaseCash(const std::string& inStoreItemId);

	// --- The account ---
	// `UserNameChanged` reports the result. Until then the old name stays.
	static void UpdateUserName(const std::string& inName);
	static void ApplyUserName(const std::string& inName); // accepted by the backend
	static void SavePlayerIcon(int inIndex);
	static void TutorialPerformed();
	static void SkipTutorial();
	static void CompleteAdvisor(const std::string& inAdvisor);
	static void UpdateAdvisorData();
	static void EndFirstMatch(); // no longer a new player from then on
	static void SetMigrationChecked(bool inIsChecked);
	static void GetAppMigrationStatus();

private:
	static void OnPurchaseSafeSlotSuccess(const CloudScriptResult& inResult);
	static void AddSafe(const OpenedSafeData& inSafe);

	static inline int _purchaseSafeSlotId = 0;
};
