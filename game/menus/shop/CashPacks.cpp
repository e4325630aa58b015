#include "game/menus/shop/CashPacks.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/NumberText.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shop/ShopManager.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiPurchaseItem> UI_PURCHASE_ITEM("UiPurchaseItem");
const engine::Registration<UiCashPurchasePopup> UI_CASH_PURCHASE_POPUP("UiCashPurchasePopup");

std::string AmountText(std::int64_t inAmount)
{
	return FormatNumber(static_cast<double>(inAmount), 0);
}

std::int64_t GoldPriceOf(const std::string& inItemId)
{
	const StoreItem* offer = PfGameData::ShopStoreInfo.Find(inItemId);
	const std::int64_t* price = offer != nullptr ? offer->VirtualCurrencyPrices.Find(GlobalStrings::GoldCode) : nullptr;
	return price != nullptr ? *price : 0;
}

} // namespace

// --- Pack in the shop ---

void UiPurchaseItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Icon", &UiPurchaseItem::Icon);
	outType.Field("Title", &UiPurchaseItem::Title);
	outType.Field("Amount", &UiPurchaseItem::Amount);
	outType.Field("Price", &UiPurchaseItem::Price);
	outType.Field("ButtonPurchase", &UiPurchaseItem::ButtonPurchase);
	outType.Operation("PurchasePressed", &UiPurchaseItem::PurchasePressed);
}

void UiPurchaseItem::HandleEnabled()
{
	Listen(PfPlayerData::OnMoneyChanged, &UiPurchaseItem::ShowPrice);
	ShowPrice();
}

void UiPurchaseItem::SetItem(CatalogItemPtr inItem, ShopManager& inShopManager, bool inIsHard)
{
	_shopManager = inShopManager;
	IsHardCurrency = inIsHard;
	_itemId = std::move(inItem);
	Fill();
}

void UiPurchaseItem::Fill()
{
	const std::string& name = _itemId->ItemImageUrl;
	Title->SetText(GetText(name + "_Title"));
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		Icon->SetSprite(IsHardCurrency ? assets->GetHardCurrencyItem(name) : assets->GetSoftCurrencyItem(name));
	}
	Price->SetText("-");
	for (const auto& [currency, amount] : _itemId->Bundle.BundledVirtualCurrencies)
	{
		Amount->SetText(AmountText(amount));
	}
	const std::vector<std::string>* store = PfGameData::ShopStoreItems.Find("CashShop");
	_setGoldPrice = store != nullptr && std::find(store->begin(), store->end(), _itemId->ItemId) != store->end();
	ShowPrice();
	ButtonPurchase->SetInteractable(!IsHardCurrency);
}

void UiPurchaseItem::ShowPrice()
{
	if (_setGoldPrice)
	{
		Price->SetText(NewMenus::Utils::StrGetGoldInColor(GoldPriceOf(_itemId->ItemId), true));
	}
}

void UiPurchaseItem::PurchasePressed()
{
	if (!IsHardCurrency && _itemId != nullptr && !engine::UiManager::AreClicksDisabled())
	{
		MainMenuManager::PlayButtonSound();
		_shopManager->OpenPurchaseCashPopup(_itemId->ItemId);
	}
}

// --- Confirmation dialog ---

void UiCashPurchasePopup::Describe(engine::TypeDescription& outType)
{
	outType.Field("Icon", &UiCashPurchasePopup::Icon);
	outType.Field("Title", &UiCashPurchasePopup::Title);
	outType.Field("CashQuant", &UiCashPurchasePopup::CashQuant);
	outType.Field("GoldPrice", &UiCashPurchasePopup::GoldPrice);
	outType.Operation("OnPurchase", &UiCashPurchasePopup::OnPurchase);
	outType.Operation("Close", &UiCashPurchasePopup::Close);
}

void UiCashPurchasePopup::Setup(const std::string& inItemId)
{
	const CatalogItemPtr* item = PfGameData::ShopCatalogItems.Find(inItemId);
	const GlobalAssets* assets = GlobalAssets::Instance();
	_canPurchase = item != nullptr && assets != nullptr;
	if (!_canPurchase)
	{
		return;
	}
	_itemId = inItemId;
	const std::string& name = (*item)->ItemImageUrl;
	Icon->SetSprite(assets->GetSoftCurrencyItem(name));
	Title->SetText(GetText(name + "_Get"));
	const std::int64_t* cash = (*item)->Bundle.BundledVirtualCurrencies.Find(GlobalStrings::CashCode);
	CashQuant->SetText(GetText(GlobalStrings::StrSoftCurrencyBuy, AmountText(cash != nullptr ? *cash : 0)));
	_cost = static_cast<int>(GoldPriceOf(inItemId));
	_hasGold = assets->SetGold(_cost, *GoldPrice);
}

void UiCashPurchasePopup::OnPurchase()
{
	if (engine::UiManager::AreClicksDisabled() || !std::exchange(_canPurchase, false))
	{
		return;
	}
	MainMenuManager::PlayButtonSound();
	if (!_hasGold)
	{
		_canPurchase = true; // the dialog stays open
		NewMenus::Utils::NoGoldPopup();
		return;
	}
	PfPlayerData::PurchaseCash(_itemId);
	ShopManager::OpenShop_Cash();
	MainMenuManager::PlayButtonSound();
	AppsFlyerManager::UserSpentGold(_cost);
}
