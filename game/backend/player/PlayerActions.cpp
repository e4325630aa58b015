/*
 * Carries out what the player does with their account: cards, safes, prizes, offers and profile.
 * Most actions change the local account at once, through WritableAccount, and send the matching
 * request without waiting, so that the screens can follow immediately. If the backend refuses,
 * HandleRefusal reloads the account in place of the early changes. What only the backend can know,
 * such as the contents of a safe, is applied when its response arrives.
 */
#include "game/backend/player/PlayerActions.h"

#include "engine/core/Log.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/AccountRules.h"
#include "game/backend/rules/CasualPrize.h"
#include "game/backend/rules/SafeRules.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/messages/DataConnector.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GlobalStrings.h"

#include <optional>
#include <stdexcept>

using engine::Log;

namespace
{

// For the metrics of safes that do not lie in a slot: the free safe and those from the shop.
constexpr int NO_SLOT = -1;

using OnScript = BackendService::OnResult<CloudScriptResult>;

// Rolls back what was applied before the response.
void HandleRefusal()
{
	PfBridge::ShowRefusal();
	PfPlayerData::ReloadAll();
	PfPlayerData::OnRefused();
}

// A refusal arrives as an ordinary result, so the result is tested before inOnDone sees it.
// inOnDone may be empty, and it does not run after a refusal or a failed request.
void RunFunction(const char* inName, Json inParameter = {}, OnScript inOnDone = {})
{
	const CloudScriptRequest request{inName, std::move(inParameter), true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [onDone = std::move(inOnDone)](const CloudScriptResult& inResult) {
		    if (PfBridge::HasRefused(inResult))
		    {
			    HandleRefusal();
		    }
		    else if (onDone)
		    {
			    onDone(inResult);
		    }
	    },
	    PfBridge::PlayFabErrorCallback);
}

// Replaces the value of a single key. Success needs no reaction, hence the empty callback.
void WritePrivately(const char* inKey, std::string inValue)
{
	UpdateUserDataRequest request;
	request.Data.Set(inKey, std::move(inValue));
	request.Permission = "Private";
	BackendService::Current().UpdateUserData(request, {}, PfBridge::PlayFabErrorCallback);
}

// Returns a reference, so that callers can add and subtract in place.
std::int64_t& Balance(const char* inCode)
{
	return WritableAccount::Player.VirtualCurrency[inCode];
}

// Sets the entry without looking at an existing one; GiveMissing is for items that the player may
// already own. Token is null at first, and UpgradeItem rejects such an entry.
void GiveFirstCard(const std::string& inItemId)
{
	WritableAccount::Player.TokensInventory.Set(
	    inItemId, {.Token = nullptr, .Level = 1, .Spend = 0, .NumTokens = 1, .RealTokens = 0, .ItemInstanceId = {}});
}

// An empty id means that the character has no such item, and is ignored.
void GiveMissing(const std::string& inItemId)
{
	if (!inItemId.empty() && !PfPlayerData::TokensInventory.Contains(inItemId))
	{
		GiveFirstCard(inItemId);
	}
}

void PayGold(std::int64_t inGold, const char* inWhatFor, const std::string& inItemId)
{
	Balance(GlobalStrings::GoldCode) -= inGold;
	Metrics::SpendCurrency("Gold", static_cast<float>(inGold), inWhatFor, inItemId);
}

// Throws instead of returning 0, so that a level without a price can't become a free upgrade.
// UpgradeItem asks for both costs before it changes anything, so the account is still intact then.
int CostAt(const PfGameData::Costs& inCosts, int inLevel, Rarity inRarity)
{
	const std::optional<int> cost = PfGameData::CostOfLevel(inCosts, inLevel, inRarity);
	if (!cost)
	{
		throw std::out_of_range("There is no level " + std::to_string(inLevel) + " of rarity " +
		                        std::to_string(static_cast<int>(inRarity)));
	}
	return *cost;
}

} // namespace

// --- Cards ---

void PlayerActions::UpgradeItem(const std::string& inItemId, std::int64_t inGold, std::int64_t inCashPaidByGold)
{
	InventoryItem* item = WritableAccount::Player.TokensInventory.Find(inItemId);
	if (item == nullptr || item->Token == nullptr)
	{
		Log::Error("Can't upgrade '" + inItemId + "': the player does not own it");
		return;
	}
	// The costs are those of the level to be reached: an item at level 3 pays the price of level
	// 4.
	const int level = item->Level + 1;
	// Gold can stand in for missing cash. If the level costs 1000 and gold covers 400, 600 is
	// taken in cash; if gold covers all 1000, the cash part below is skipped.
	const std::int64_t cash = CostAt(PfGameData::CashCosts, level, item->Token->Rarity) - inCashPaidByGold;
	const int cards = CostAt(PfGameData::CardsCost, level, item->Token->Rarity);
	// Cards move from NumTokens to Spend, so their sum stays the same: with 12 cards and a cost of
	// 10, 2 remain and Spend grows by 10.
	item->Spend += cards;
	item->NumTokens -= cards;
	item->Level = level;
	if (cash > 0)
	{
		Balance(GlobalStrings::CashCode) -= cash;
		Metrics::SpendCurrency("Cash", static_cast<float>(cash), "Upgrade Item", inItemId);
		AppsFlyerManager::UserSpentCash(static_cast<int>(cash));
	}
	if (inGold > 0)
	{
		PayGold(inGold, "Upgrade Item", inItemId);
		AppsFlyerManager::UserSpentGold(static_cast<int>(inGold));
	}
	Metrics::ItemLevel(level, inItemId);
	PfPlayerData::PropagateNewUserData();
	PfPlayerData::OnInventoryChanged();
	// The backend learns which item it is and whether gold was used, but not the amounts.
	RunFunction("UpgradeToken", Json::Object{{"ItemId", inItemId}, {"SpendGold", inGold > 0}});
}

// Changes only the local account and sends nothing itself. A character also brings their ability
// and the first weapon of each list, unless the player has these already.
void PlayerActions::GiveUnlockedItem(const std::string& inItemId)
{
	GiveFirstCard(inItemId);
	// Null for an id that the game's data does not contain; such an item comes alone.
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	if (token != nullptr && token->Category == Category::Character)
	{
		GiveMissing(token->Ability);
		GiveMissing(token->Primary.empty() ? "" : token->Primary.front());
		GiveMissing(token->Secondary.empty() ? "" : token->Secondary.front());
	}
	// Has to come last, so that it finds all the entries added above.
	PfPlayerData::ProcessTokens();
}

void PlayerActions::ClaimInfamyUnlock()
{
	// The cast turns a negative index into a huge one, so the test below catches both ends of the
	// range.
	const auto next = static_cast<std::size_t>(PfPlayerData::NextLockedItem);
	if (next >= PfPlayerData::LockedItems.size())
	{
		Log::Error("All items of the infamy track are unlocked");
		return;
	}
	// The item itself is not added here: the loadouts and the inventory are loaded again once the
	// backend has agreed.
	RunFunction("UnlockNextInfamyItem", {}, [](const CloudScriptResult&) {
		PfPlayerData::GetPlayerLoadouts();
		// Unlocking a character also gives their mask.
		PfPlayerData::ReloadInventoryPlayfab();
	});
	// Uses the index taken at the start, before the recalculation below can move on to the next
	// item.
	Metrics::PlayerItem(PfPlayerData::LockedItems[next], 1, "earned", "Infamy");
	WritableAccount::Player.NumLockedPointsSpend += AccountRules::INFAMY_POINTS_OF_ITEM;
	PfPlayerData::CalculateInfamyUnlock();
}

// --- Safes ---

void PlayerActions::StartADrill(int inSlotId)
{
	RunFunction("StartDrill2", Json::Object{{"SlotID", inSlotId}});
	WritableAccount::Player.Drilling.Id = inSlotId;
	// Uses the server's time rather than the device's clock. Until that time is known, 0 stands
	// in.
	WritableAccount::Player.Drilling.StartTime = PfGameData::ServerTime ? PfGameData::ServerTime->GetTimeMs() : 0;
	Messenger<>::Broadcast(Messages::SafesRecalculate);
}

void PlayerActions::FinishDrilling()
{
	RunFunction("FinishDrill");
	// Marked before Stop, because the slot is found by the id of the running drill. The pointer is
	// null if that id belongs to no slot.
	if (bool* isFinished = WritableAccount::Player.Drilling.IsSlotFinished(PfPlayerData::Drilling.Id))
	{
		*isFinished = true;
	}
	WritableAccount::Player.Drilling.Stop();
}

void PlayerActions::OpenFreeSafe()
{
	// The timer is set back at once, while the contents come with the response, through
	// OnPurchaseSafeSlotSuccess.
	SubstractFreeSafeTime();
	PfPlayerData::PropagateNewUserData();
	RunFunction("GetFreeChest2", {}, OnPurchaseSafeSlotSuccess);
	Metrics::SafeOpened(SafeRules::FREE_SAFE, "Free Safe", NO_SLOT);
}

void PlayerActions::SubstractFreeSafeTime()
{
	// Needs both the server's time and the safes' data, which is indexed below. Without either,
	// the timer stays as it is.
	if (PfGameData::ServerTime && !PfGameData::SafesData.empty())
	{
		WritableAccount::Player.FreeSafeTimer =
		    SafeRules::TimerAfterFreeSafe(PfPlayerData::FreeSafeTimer, PfGameData::ServerTime->GetTimeMs(),
		                                  PfGameData::SafesData[SafeRules::FREE_SAFE].DrillTimeMs);
	}
}

void PlayerActions::PurchaseSafeShop(int inSafeId, int inCost)
{
	// The gold is taken before the response. The request names only the safe, not the price.
	PayGold(inCost, "Purchase Safe", std::to_string(inSafeId));
	PfPlayerData::PropagateNewUserData();
	RunFunction("PurchaseSafeShop", Json::Object{{"SafeId", inSafeId}}, OnPurchaseSafeSlotSuccess);
	Metrics::SafeOpened(inSafeId, "Shop Purchase", NO_SLOT);
}

void PlayerActions::PurchaseSafeSlot(int inSlotId, int inCost)
{
	// Guards the index into SafeSlots and the result of IsSlotFinished, which is dereferenced
	// below without a test for null.
	if (inSlotId < 0 || inSlotId >= static_cast<int>(PfPlayerData::SafeSlots.size()))
	{
		Log::Error("There is no safe slot " + std::to_string(inSlotId));
		return;
	}
	// Kept for AddSafe, which receives only the response but names the slot in the metrics.
	_purchaseSafeSlotId = inSlotId;
	// The safe may be opened while it is being drilled. The drill then has to end, since its slot
	// becomes empty; a drill in another slot goes on.
	if (PfPlayerData::Drilling.Id == inSlotId)
	{
		WritableAccount::Player.Drilling.Stop();
	}
	*WritableAccount::Player.Drilling.IsSlotFinished(inSlotId) = false;
	// Empties the slot and keeps its former content in one step: an Id of 3 becomes -1, and 3 goes
	// to the metrics below.
	const int safeType = std::exchange(WritableAccount::Player.SafeSlots[static_cast<std::size_t>(inSlotId)].Id, -1);
	PayGold(inCost, "Safe Open", std::to_string(inSlotId));
	PfPlayerData::PropagateNewUserData();
	RunFunction("PurchaseSafeSlotTest", Json::Object{{"SlotID", inSlotId}}, OnPurchaseSafeSlotSuccess);
	Metrics::SafeOpened(safeType, "Open Safe", inSlotId);
	Messenger<>::Broadcast(Messages::SafesRecalculate);
}

// The common end of the free safe, shop safes, slot safes, the casual prize and infamy prizes that
// are safes. Their functions' answers are read as the same structure.
void PlayerActions::OnPurchaseSafeSlotSuccess(const CloudScriptResult& inResult)
{
	OpenedSafeData safe;
	JsonRecord::Read(inResult.FunctionResult, safe);
	AddSafe(safe);
}

void PlayerActions::AddSafe(const OpenedSafeData& inSafe)
{
	Metrics::CheckOpenedSafeItems(inSafe);
	// This also loads the cards and the price actually paid, which falls from minute to minute.
	PfPlayerData::ReloadGoods();
	Balance(GlobalStrings::CashCode) += inSafe.NumCash;
	Balance(GlobalStrings::GoldCode) += inSafe.NumGold;
	const std::string slot = std::to_string(_purchaseSafeSlotId);
	Metrics::AddCurrency("Cash", static_cast<float>(inSafe.NumCash), "Safe Open", slot);
	Metrics::AddCurrency("Gold", static_cast<float>(inSafe.NumGold), "Safe Open", slot);
	// First the reward: the displayed balances leave it out until the player has seen it.
	Messenger<OpenedSafeData>::Broadcast(Messages::OpenSafeRewardReceived, inSafe);
	PfPlayerData::PropagateNewUserData();
}

// --- Prizes ---

void PlayerActions::Earn(const std::string& inCurrency, std::int64_t inAmount)
{
	// Takes the currency's code, not a name such as "Gold" that the metrics use. Sends nothing to
	// the backend.
	WritableAccount::Player.VirtualCurrency[inCurrency] += inAmount;
}

void PlayerActions::CountCasualVictory()
{
	++WritableAccount::Player.CasualVictoriesCounter;
}

// Overwrites both statistics with the given totals, whereas CountCasualVictory adds one to a
// separate counter.
void PlayerActions::SetCasualVictories(int inTotal, int inWeek)
{
	OrderedMap<StatisticValue>& statistics = WritableAccount::Player.UserStatistics;
	statistics[GlobalStrings::TotalCasualVictories].Value = inTotal;
	statistics[GlobalStrings::WeekCasualVictories].Value = inWeek;
}

void PlayerActions::SetCasualResetVersion(int inVersion)
{
	WritableAccount::Player.CasualResetVersion = inVersion;
}

void PlayerActions::GetSeasonReward(int inGold)
{
	// The request does not contain the amount. inGold is what the caller expects, credited before
	// the response.
	RunFunction("GetSeasonReward");
	Balance(GlobalStrings::GoldCode) += inGold;
	PfPlayerData::PropagateNewUserData();
	Metrics::AddCurrency("Gold", static_cast<float>(inGold), "SeasonReward", "SeasonReward");
}

void PlayerActions::ClaimCasualReward()
{
	// The kind of safe is announced before the event that opens the reward, so that it is known by
	// then. The contents follow with the response.
	Messenger<int>::Broadcast(Messages::SetSafeReward, CasualPrize::SAFE_ID);
	engine::UiManager::SendGameEvent("OpenSafeReward");
	RunFunction("ClaimCasualPrize", Json::Object{{"reward", PfPlayerData::NextDailyRewardId}},
	            OnPurchaseSafeSlotSuccess);
}

void PlayerActions::ClaimInfamyPrize()
{
	const auto next = static_cast<std::size_t>(PfPlayerData::TotalDailyRewardsUnlocked);
	if (next >= PfGameData::InfamyDailyRewards.size())
	{
		Log::Error("All daily rewards are claimed");
		return;
	}
	// Only a safe's response has contents to read. Other prizes get an empty callback, and both
	// branches are converted to OnScript because the conditional needs one type.
	const bool isSafe = PfGameData::InfamyDailyRewards[next].Type == "Safe";
	RunFunction("ClaimInfamyPrize", Json::Object{{"reward", PfPlayerData::NextDailyRewardId}},
	            isSafe ? OnScript(OnPurchaseSafeSlotSuccess) : OnScript());
	// The id just sent is recorded as spent before the recalculation, which would otherwise still
	// work with the old number.
	WritableAccount::Player.DailyVictoriesSpend = PfPlayerData::NextDailyRewardId;
	PfPlayerData::CalculateInfamyDailyReward();
}

// --- Offers ---

void PlayerActions::ProcessGetDailyOffers(const Json& inResult)
{
	std::vector<DailyOfferData> offers;
	JsonRecord::Read(inResult, offers);
	// The old offers go only after the new ones have been read. Offers are stored by DealId, the
	// key by which PurchaseDailyOffer finds them.
	WritableAccount::Player.DailyOffers.Clear();
	for (const DailyOfferData& offer : offers)
	{
		WritableAccount::Player.DailyOffers.Set(offer.DealId, offer);
	}
}

void PlayerActions::PurchaseDailyOffer(const DailyOffer& inOffer, int inCost)
{
	DailyOfferData* offer = WritableAccount::Player.DailyOffers.Find(inOffer.DealId);
	// The exchange tests and marks the offer in one step, so a second press ends here before
	// anything is sent or paid.
	if (offer == nullptr || std::exchange(offer->Purchased, true))
	{
		return; // a second press, or an offer of another day
	}
	// The metrics wait for the response because they use its cost, reward and amount, not those
	// shown in the offer.
	RunFunction("PurchaseDailyOffer", inOffer.DealId, [](const CloudScriptResult& inResult) {
		ResultPurchaseDailyOffer result;
		JsonRecord::Read(inResult.FunctionResult, result);
		Metrics::PurchaseDailyOffer("Cash", static_cast<float>(result.Cost), result.Reward,
		                            static_cast<float>(result.Amount));
		// An offer that costs nothing is recorded as a purchase, but not as spent currency.
		if (result.Cost > 0)
		{
			Metrics::SpendCurrency("Cash", static_cast<float>(result.Cost), "DailyOffer Purchase", result.Reward);
		}
		AppsFlyerManager::UserSpentCash(result.Cost);
	});
	if (inOffer.Type == DailyOffer::RewardType::Currency)
	{
		Earn(inOffer.Reward, inOffer.Amount);
	}
	else
	{
		Balance(GlobalStrings::CashCode) -= inCost;
		if (InventoryItem* owned = WritableAccount::Player.TokensInventory.Find(inOffer.Reward))
		{
			// Bought cards count in both numbers, unlike the first card of an unlocked item, for
			// which RealTokens stays 0.
			owned->NumTokens += inOffer.Amount;
			owned->RealTokens += inOffer.Amount;
		}
		else
		{
			// A new item starts at level 1 with exactly the cards bought: an offer of 5 gives 5,
			// with no extra card for owning it.
			WritableAccount::Player.TokensInventory.Set(inOffer.Reward, {.Token = inOffer.Token,
			                                                             .Level = 1,
			                                                             .Spend = 0,
			                                                             .NumTokens = inOffer.Amount,
			                                                             .RealTokens = inOffer.Amount,
			                                                             .ItemInstanceId = {}});
		}
		PfPlayerData::OnInventoryChanged();
	}
	PfPlayerData::UpdateCurrencies();
}

void PlayerActions::PurchaseCash(const std::string& inStoreItemId)
{
	const StoreItem* offer = PfGameData::ShopStoreInfo.Find(inStoreItemId);
	const CatalogItemPtr* item = PfGameData::ShopCatalogItems.Find(inStoreItemId);
	// The store holds the price in gold, and the catalogue the cash in the pack. Each lookup
	// passes a null on, so one test below covers a missing item as well as a missing currency,
	// before any balance changes.
	const std::int64_t* price = offer != nullptr ? offer->VirtualCurrencyPrices.Find(GlobalStrings::GoldCode) : nullptr;
	const std::int64_t* cash =
	    item != nullptr ? (*item)->Bundle.BundledVirtualCurrencies.Find(GlobalStrings::CashCode) : nullptr;
	if (price == nullptr || cash == nullptr)
	{
		Log::Error("The shop does not sell '" + inStoreItemId + "' for gold");
		return;
	}
	Balance(GlobalStrings::CashCode) += *cash;
	Metrics::AddCurrency("Cash", static_cast<float>(*cash), "Cash Pack", inStoreItemId);
	PayGold(*price, "Cash Pack", inStoreItemId);
	PfPlayerData::PropagateNewUserData();
	// The price is sent along with the purchase. Here a refusal arrives as an error and not as a
	// result, so it is told apart from other failures in the error callback.
	BackendService::Current().PurchaseItem({.CatalogVersion = "Shop",
	                                        .StoreId = "CashShop",
	                                        .ItemId = inStoreItemId,
	                                        .VirtualCurrency = GlobalStrings::GoldCode,
	                                        .Price = *price},
	                                       {}, [](const BackendError& inError) {
		                                       inError.IsRefusal() ? HandleRefusal()
		                                                           : PfBridge::PlayFabErrorCallback(inError);
	                                       });
}

// --- The account ---

void PlayerActions::UpdateUserName(const std::string& inName)
{
	// Unlike most actions, this one waits: the name changes only after the backend has accepted
	// it, and the name from the response is used, not inName. Listeners get true and 0, or false
	// and the error's code.
	BackendService::Current().UpdateUserTitleDisplayName(
	    {inName},
	    [](const DisplayNameRecord& inResult) {
		    ApplyUserName(inResult.DisplayName);
		    Messenger<bool, int>::Broadcast(Messages::UserNameChanged, true, 0);
		    RunFunction("CreateFriendsSharedName");
	    },
	    [](const BackendError& inError) {
		    Messenger<bool, int>::Broadcast(Messages::UserNameChanged, false, int{inError.Code});
	    });
}

// The name is held in three places, which have to change together: the account, the data shown on
// screens, and UserInfoHolder.
void PlayerActions::ApplyUserName(const std::string& inName)
{
	WritableAccount::Player.AccountInfo.TitleInfo.DisplayName = inName;
	DataConnector::UpdateData<std::string>(Messages::UserName, inName);
	UserInfoHolder::UserName = inName;
}

void PlayerActions::SavePlayerIcon(int inIndex)
{
	WritableAccount::Player.PlayerIconIndex = inIndex;
	Messenger<>::Broadcast(Messages::PlayerIconSaved);
	// The field for the avatar's address carries the icon's index as text, so icon 7 is saved as
	// "7".
	BackendService::Current().UpdateAvatarUrl({std::to_string(inIndex)}, {}, PfBridge::PlayFabErrorCallback);
}

// Writes only to the backend. SkipTutorial also sets the local flag.
void PlayerActions::TutorialPerformed()
{
	WritePrivately(GlobalStrings::TutorialPlayed, "1");
}

void PlayerActions::SkipTutorial()
{
	WritableAccount::Player.TutorialPlayed = true;
	TutorialPerformed();
}

void PlayerActions::CompleteAdvisor(const std::string& inAdvisor)
{
	// Set before the call below, which saves the whole map and not just this entry.
	WritableAccount::Player.AdvisorCompletion[inAdvisor] = 1;
	UpdateAdvisorData();
}

// All advisors are stored as one text under one key, so each call replaces what was saved before.
void PlayerActions::UpdateAdvisorData()
{
	WritePrivately(GlobalStrings::AdvisorCompletion, JsonRecord::ToText(PfPlayerData::AdvisorCompletion));
}

void PlayerActions::EndFirstMatch()
{
	// Only the local account changes; nothing is sent.
	WritableAccount::Player.IsNewPlayer = false;
}

void PlayerActions::SetMigrationChecked(bool inIsChecked)
{
	WritableAccount::Player.MigrationChecked = inIsChecked;
}

void PlayerActions::GetAppMigrationStatus()
{
	const LoadReport report("[TEMP] On AppMigrationStatus received");
	// Sent directly instead of through RunFunction, because the report has to hear of a failure
	// too. Both callbacks hold the report, as they run after this method has returned.
	const CloudScriptRequest request{"GetAppMigrationStatus", {}, true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [report](const CloudScriptResult& inResult) {
		    // The default: 0 and 1 would show notices.
		    constexpr int NO_MIGRATION = 2;
		    TempMigrationData status{.Status = NO_MIGRATION};
		    // An answer that is not an object leaves the status at 2, and the load still counts as
		    // received.
		    if (inResult.FunctionResult.As<Json::Object>() != nullptr)
		    {
			    JsonRecord::Read(inResult.FunctionResult, status);
		    }
		    WritableAccount::Player.MigrationStatus = status;
		    report.Received();
	    },
	    PfBridge::ErrorCallbackOf(report));
}
