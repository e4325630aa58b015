#include "game/menus/shop/ShopManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/assets/bundles/AssetBundlesManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/safes/UiSafePurchase.h"
#include "game/menus/shop/CashPacks.h"
#include "game/menus/shop/DailyOffers.h"
#include "game/menus/widgets/UiToggle.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

namespace
{

const engine::Registration<ShopManager> SHOP_MANAGER("ShopManager");

struct ShopTab
{
	const char* Name;
	const char* Subtitle;
};
constexpr ShopTab TABS[] = {{"Safes", GlobalStrings::StrShopSubtitleSafes},
                            {"Cards", GlobalStrings::StrShopSubtitleCards},
                            {"Gold", GlobalStrings::StrShopSubtitleGold},
                            {"Cash", GlobalStrings::StrShopSubtitleCash},
                            {"DailyOffers", GlobalStrings::StrShopSubtitleOffers}};

// Returns a store's items in its order. Empty if there is no such store.
std::vector<CatalogItemPtr> ItemsOf(const char* inStore)
{
	std::vector<CatalogItemPtr> items;
	if (const std::vector<std::string>* store = PfGameData::ShopStoreItems.Find(inStore))
	{
		for (const std::string& id : *store)
		{
			if (const CatalogItemPtr* item = PfGameData::ShopCatalogItems.Find(id))
			{
				items.push_back(*item);
			}
		}
	}
	return items;
}

} // namespace

void ShopManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("ToggleGroup", &ShopManager::ToggleGroup);
	outType.Field("SafePurchaseScreen", &ShopManager::SafePurchaseScreen);
	outType.Field("DailyOfferScreen", &ShopManager::DailyOfferScreen);
	outType.Field("GoldPurchaseScreen", &ShopManager::GoldPurchaseScreen);
	outType.Field("ScPurchaseScreen", &ShopManager::ScPurchaseScreen);
	outType.Field("CashPurchasePopup", &ShopManager::CashPurchasePopup);
	outType.Field("Safes", &ShopManager::Safes);
	outType.Field("OfferPurchasePopup", &ShopManager::OfferPurchasePopup);
	outType.Field("OfferTemplate", &ShopManager::OfferTemplate);
	outType.Field("GridGold", &ShopManager::GridGold);
	outType.Field("GridCash", &ShopManager::GridCash);
	outType.Field("GridDailyOffer", &ShopManager::GridDailyOffer);
	outType.Field("GoldTemplate", &ShopManager::GoldTemplate);
	outType.Field("Subtitle", &ShopManager::Subtitle);
	outType.Field("PurchasesAvailable", &ShopManager::PurchasesAvailable);
	outType.Operation("OpenShop", &ShopManager::OpenShop);
	outType.Operation("CloseShop", &ShopManager::CloseShop);
	outType.Operation("OnInitCloseTransition", &ShopManager::OnInitCloseTransition);
}

void ShopManager::HandleEnabled()
{
	ToggleGroup->FollowTabs(*this, &ShopManager::TabSelected);
	Listen(PfPlayerData::OnAllReloaded, &ShopManager::Refill);
	_shopManager = *this;
}

void ShopManager::HandleDestroyed()
{
	if (_shopManager == this)
	{
		_shopManager = nullptr;
	}
}

// --- Tabs ---

void ShopManager::OpenOn(const char* inTab)
{
	const engine::Ref<ShopManager> shop = _shopManager;
	if (shop && shop->_shopIsClosing)
	{
		return;
	}
	if (shop)
	{
		shop->ForceTab(inTab);
	}
	engine::UiManager::SendGameEvent("MenuBarShop");
}

void ShopManager::ForceTab(const std::string& inForceTab)
{
	const std::vector<UiToggle*> tabs = ToggleGroup->Tabs();
	const auto found = std::find_if(tabs.begin(), tabs.end(),
	                                [&inForceTab](const UiToggle* inTab) { return inTab->TabName == inForceTab; });
	if (!inForceTab.empty() && found != tabs.end())
	{
		_selectedTab = static_cast<int>(found - tabs.begin());
	}
	if (ToggleGroup->Holder().IsActive())
	{
		TabSelected(_selectedTab);
	}
}

void ShopManager::TabSelected(int inTabId)
{
	_selectedTab = inTabId;
	UiToggle& toggle = *ToggleGroup->Tabs().at(static_cast<std::size_t>(inTabId));
	toggle.Set(true, false);
	const std::string& name = toggle.TabName;
	SafePurchaseScreen->SetActive(name == "Safes");
	DailyOfferScreen->SetActive(name == "DailyOffers");
	GoldPurchaseScreen->SetActive(name == "Gold");
	ScPurchaseScreen->SetActive(name == "Cash");
	const auto tab =
	    std::find_if(std::begin(TABS), std::end(TABS), [&name](const ShopTab& inTab) { return inTab.Name == name; });
	if (tab != std::end(TABS))
	{
		Subtitle->SetText(NewMenus::Utils::GetText(tab->Subtitle));
	}
	if (name == "Gold")
	{
		AppsFlyerManager::GoldStoreVisited();
	}
}

// --- Opening and closing ---

void ShopManager::OpenShop()
{
	// The player may return before the shop has closed.
	_shopIsClosing = false;
	Refill();
	TabSelected(_selectedTab);
}

void ShopManager::Refill()
{
	ClearCards();
	SetSafesShop();
	SetGoldShop();
	SetCashShop();
	SetDailyOfferShop();
}

void ShopManager::OnInitCloseTransition()
{
	_shopIsClosing = true;
}

void ShopManager::CloseShop()
{
	ClearCards();
	engine::Resources::UnloadUnused();
	// The shop's object is inactive by now and wouldn't run the task.
	AssetBundlesManager::Instance().StartTask(EndClosing(*this));
}

engine::Task ShopManager::EndClosing(engine::Ref<ShopManager> outShop)
{
	co_await engine::Seconds(0.1);
	if (outShop)
	{
		outShop->_shopIsClosing = false;
	}
}

void ShopManager::ClearCards()
{
	for (const engine::Ref<engine::SceneObject>& grid : {GridGold, GridCash, GridDailyOffer})
	{
		Ui::Common::UiTools::EmptyList(*grid);
	}
}

// --- Contents ---

void ShopManager::SetSafesShop()
{
	const std::vector<CatalogItemPtr> items = ItemsOf("NormalSafes");
	for (std::size_t i = 0; i < Safes.size(); ++i)
	{
		Safes[i]->Holder().SetActive(i < items.size());
		if (i < items.size())
		{
			Safes[i]->SetSafe(*items[i]);
		}
	}
}

void ShopManager::SetGoldShop()
{
	AddPacks("GoldShop", *GridGold, true);
	PurchasesAvailable->SetActive(false);
}

void ShopManager::SetCashShop()
{
	AddPacks("CashShop", *GridCash, false);
}

void ShopManager::AddPacks(const char* inStore, engine::SceneObject& outGrid, bool inIsHard)
{
	for (const CatalogItemPtr& item : ItemsOf(inStore))
	{
		GoldTemplate.Instantiate(&outGrid)->GetComponent<UiPurchaseItem>()->SetItem(item, *this, inIsHard);
	}
}

void ShopManager::SetDailyOfferShop()
{
	_dailyOfferList.clear();
	for (const auto& [deal, offer] : PfPlayerData::DailyOffers)
	{
		_dailyOfferList.emplace_back(offer);
	}
	std::sort(_dailyOfferList.begin(), _dailyOfferList.end(),
	          [](const DailyOffer& inA, const DailyOffer& inB) { return inA.CompareTo(inB) < 0; });
	for (const DailyOffer& offer : _dailyOfferList)
	{
		engine::SceneObject* card = OfferTemplate.Instantiate(GridDailyOffer.Get());
		card->SetName("Offer" + std::to_string(GridDailyOffer->Children().size()));
		card->GetComponent<UiDailyOfferItem>()->Setup(offer, *this);
	}
}

void ShopManager::OpenPurchaseCashPopup(const std::string& inItemId)
{
	engine::UiManager::SendGameEvent("OpenPopUpPurchaseCash");
	CashPurchasePopup->Setup(inItemId);
}

void ShopManager::OpenPurchaseDailyOfferPopup(const DailyOffer& inOffer)
{
	// Copied, because inOffer may be destroyed with the shop's cards.
	const DailyOffer offer = inOffer;
	engine::UiManager::SendGameEvent("OpenPopupPurchaseOffer");
	OfferPurchasePopup->SetInfo(offer);
}
