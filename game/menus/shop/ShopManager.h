#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/backend/player/PlayerRecords.h"

#include <string>
#include <vector>

namespace engine
{
class Label;
}
class UiCashPurchasePopup;
class UiDailyOfferPurchase;
class UiSafePurchase;
class UiToggleGroup;

// The shop, with tabs for safes, daily offers, cash and gold. It is filled when it opens and emptied when it closes.
// Any screen of the menu can open it on a given tab.
class ShopManager final : public engine::Component
{
public:
	// Open the shop on a tab. These do nothing while the shop is closing.
	static void OpenShop_Safes() { OpenOn("Safes"); }
	static void OpenShop_Gold() { OpenOn("Gold"); }
	static void OpenShop_Cash() { OpenOn("Cash"); }
	static void OpenShop_DailyOffers() { OpenOn("DailyOffers"); }

	// Selects the tab of that name, if there is one. A closed shop will open with it.
	void ForceTab(const std::string& inForceTab);
	void TabSelected(int inTabId);

	void OpenShop();
	void CloseShop();
	void OnInitCloseTransition();

	void OpenPurchaseCashPopup(const std::string& inItemId);
	void OpenPurchaseDailyOfferPopup(const DailyOffer& inOffer);

	void SetSafesShop();
	void SetGoldShop();
	void SetCashShop();
	void SetDailyOfferShop();

	void HandleEnabled() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	static void OpenOn(const char* inTab);
	static engine::Task EndClosing(engine::Ref<ShopManager> outShop);

	void Refill();
	void ClearCards();
	void AddPacks(const char* inStore, engine::SceneObject& outGrid, bool inIsHard);

	engine::Ref<UiToggleGroup> ToggleGroup;
	engine::Ref<engine::SceneObject> SafePurchaseScreen;
	engine::Ref<engine::SceneObject> DailyOfferScreen;
	engine::Ref<engine::SceneObject> GoldPurchaseScreen;
	engine::Ref<engine::SceneObject> ScPurchaseScreen;
	engine::Ref<UiCashPurchasePopup> CashPurchasePopup;
	std::vector<engine::Ref<UiSafePurchase>> Safes;
	engine::Ref<UiDailyOfferPurchase> OfferPurchasePopup;
	engine::Template OfferTemplate;
	engine::Ref<engine::SceneObject> GridGold;
	engine::Ref<engine::SceneObject> GridCash;
	engine::Ref<engine::SceneObject> GridDailyOffer;
	engine::Template GoldTemplate; // for all packs
	engine::Ref<engine::Label> Subtitle;
	engine::Ref<engine::SceneObject> PurchasesAvailable; // shown until the shop is filled

	int _selectedTab = 0;
	bool _shopIsClosing = false;
	std::vector<DailyOffer> _dailyOfferList;

	static inline engine::Ref<ShopManager> _shopManager;
};
