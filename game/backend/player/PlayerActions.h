#pragma once

#include "engine/core/Event.h"
#include "game/backend/player/PlayerRecords.h"

struct CloudScriptResult;

// What the player does with his goods: what of `PfPlayerData` has to do with that. Each action changes his data here at
// once and asks the backend without waiting; it decides. If it refuses, the player is told, and everything is loaded
// again. Screens offer only what is allowed.
class PlayerActions
{
public:
	// The backend does not allow one of these actions. He is told, and all that is his comes anew.
	static inline engine::Event<> OnRefused;

	// --- Cards ---
	// With so much gold in place of so much cash.
	static void UpgradeItem(const std::string& inItemId, std::int64_t inGold, std::int64_t inCashPaidByGold);
	// What the infamy track gives next; a character comes with his first weapons and his ability.
	static void GiveUnlockedItem(const std::string& inItemId);
	static void ClaimInfamyUnlock();

	// --- Safes ---
	static void StartADrill(int inSlotId);
	static void FinishDrilling();
	static void OpenFreeSafe();
	static void SubstractFreeSafeTime(); // one of those that have gathered
	static void PurchaseSafeShop(int inSafeId, int inCost);
	static void PurchaseSafeSlot(int inSlotId, int inCost); // opens it before its time

	// --- Prizes and offers ---
	static void Earn(const std::string& inCurrency, std::int64_t inAmount);
	static void CountCasualVictory();
	static void SetCasualVictories(int inTotal, int inWeek);
	static void SetCasualResetVersion(int inVersion); // the last week whose prize he has taken
	static void GetSeasonReward(int inGold);
	static void ClaimCasualReward();
	static void ClaimInfamyPrize();
	static void ProcessGetDailyOffers(const Json& inResult);
	static void PurchaseDailyOffer(const DailyOffer& inOffer, int inCost);
	static void PurchaseCash(const std::string& inStoreItemId);

	// --- The account ---
	// `UserNameChanged` tells what came of it; until then the old name stays.
	static void UpdateUserName(const std::string& inName);
	static void TakeUserName(const std::string& inName); // which the backend has accepted
	static void SavePlayerIcon(int inIndex);
	static void TutorialPerformed();
	static void SkipTutorial();
	static void CompleteAdvisor(const std::string& inAdvisor);
	static void UpdateAdvisorData();
	static void EndFirstMatch(); // from then on he is no new player
	static void SetMigrationChecked(bool inIsChecked);
	static void GetAppMigrationStatus();

private:
	static void OnPurchaseSafeSlotSuccess(const CloudScriptResult& inResult);
	static void AddSafe(const OpenedSafeData& inSafe);

	static inline int _purchaseSafeSlotId = 0;
};
