#include "game/menus/shop/DailyOffers.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/ItemCell.h"
#include "game/menus/loadouts/inventory/UiItemInfoParts.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shop/ShopManager.h"
#include "game/menus/widgets/LocalizedText.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiDailyOfferItem> UI_DAILY_OFFER_ITEM("UiDailyOfferItem");
const engine::Registration<UiDailyOfferPurchase> UI_DAILY_OFFER_PURCHASE("UiDailyOfferPurchase");

bool CanPay(int inCash)
{
	return PfPlayerData::BalanceOf(GlobalStrings::CashCode) >= inCash;
}

// Characters have a separate image for offers.
std::string IconOf(const TokenData& inToken)
{
	return inToken.IconUrl + (inToken.Category == Category::Character ? "C" : "");
}

void ShowStripe(engine::Image& outImage, const TokenData& inToken)
{
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		outImage.SetSprite(assets->GetStripe(inToken.Rarity));
	}
}

struct IconPlace
{
	float Scale = 1.0f;
	float Height = 40.0f;
};

IconPlace PlaceOf(Category inCategory)
{
	switch (inCategory)
	{
	case Category::Armor:
	case Category::Secondary:
	case Category::Ability:
	case Category::Throw:
		return {.Scale = 1.2f};
	case Category::Character:
		return {.Scale = 1.35f, .Height = 0.0f};
	default:
		return {};
	}
}

// Returns a text that names the characters who can use a weapon, because a player may buy it for one and find it with
// another. Empty if all of them can, and for other items.
std::string UsersText(const TokenData& inItem)
{
	const std::vector<TokenDataPtr> carriers =
	    PfGameData::GetCharactersThatUseThisItem(inItem.Token->ItemId, inItem.Category);
	const auto& tokens = PfGameData::TokensData;
	const auto characters = std::count_if(tokens.begin(), tokens.end(), [](const auto& inToken) {
		return inToken.second->Category == Category::Character;
	});
	if (carriers.empty() || std::ssize(carriers) == characters)
	{
		return {};
	}
	std::string names;
	for (const TokenDataPtr& character : carriers)
	{
		names += (names.empty() ? "" : ", ") + NewMenus::Utils::StrItemName(character->Token->ItemId);
	}
	return GetText("Shop_Carriers", names);
}

} // namespace

// --- Offer in the shop ---

void UiDailyOfferItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Name", &UiDailyOfferItem::Name);
	outType.Field("Price", &UiDailyOfferItem::Price);
	outType.Field("Amount", &UiDailyOfferItem::Amount);
	outType.Field("CurrencyIcon", &UiDailyOfferItem::CurrencyIcon);
	outType.Field("CardsIcon", &UiDailyOfferItem::CardsIcon);
	outType.Field("ItemIcon", &UiDailyOfferItem::ItemIcon);
	outType.Field("ItemRarity", &UiDailyOfferItem::ItemRarity);
	outType.Field("Background", &UiDailyOfferItem::Background);
	outType.Field("ButtonImage", &UiDailyOfferItem::ButtonImage);
	outType.Field("Button", &UiDailyOfferItem::Button);
	outType.Field("UpgradeBar", &UiDailyOfferItem::UpgradeBar);
	outType.Field("GrayOutMaterial", &UiDailyOfferItem::GrayOutMaterial);
	outType.Operation("PurchaseOffer", &UiDailyOfferItem::PurchaseOffer);
}

void UiDailyOfferItem::HandleEnabled()
{
	Listen(PfPlayerData::OnMoneyChanged, &UiDailyOfferItem::ShowPrice);
	ShowPrice();
	LoadIcon();
}

void UiDailyOfferItem::Setup(const DailyOffer& inOffer, ShopManager& inShopManager)
{
	_offer = inOffer;
	_shopManager = inShopManager;
	_isCurrency = inOffer.Type == DailyOffer::RewardType::Currency;
	_isCurrency ? ShowCurrency() : ShowCards();
	if (inOffer.Purchased)
	{
		SetAsPurchased();
	}
}

void UiDailyOfferItem::ShowCurrency()
{
	CurrencyIcon->Holder().SetActive(true);
	ItemRarity->Holder().SetActive(false);
	UpgradeBar->Holder().SetActive(false);
	ItemIcon->Holder().SetActive(false);
	CardsIcon->Holder().SetActive(false);
	ButtonImage->SetColor(GlobalStrings::DefaultBlueHighlight);
	Background->SetColor(GlobalStrings::BackgroundCommonBlue);
	const bool isCash = _offer.Reward == GlobalStrings::CashCode;
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		CurrencyIcon->SetSprite(isCash ? assets->GetSoftCurrencyItem("SoftCurrency_001")
		                               : assets->GetHardCurrencyItem("HardCurrency_001"));
	}
	CurrencyIcon->SetNativeSize();
	Name->SetText(GetText(isCash ? GlobalStrings::CashName : GlobalStrings::GoldName));
	Amount->SetText(std::to_string(_offer.Amount));
	Price->SetText(GetText(GlobalStrings::StrDailyOfferFree));
}

void UiDailyOfferItem::ShowCards()
{
	CurrencyIcon->Holder().SetActive(false);
	ItemRarity->Holder().SetActive(true);
	UpgradeBar->Holder().SetActive(true);
	ItemIcon->Holder().SetActive(true);
	CardsIcon->Holder().SetActive(true);
	UpgradeBar->SetWithId(_offer.Reward);
	Name->SetText(NewMenus::Utils::StrItemName(_offer.Reward));
	Amount->SetText("x" + std::to_string(_offer.Amount));
	ButtonImage->SetColor(GlobalStrings::DefaultBlue);
	Background->SetColor(GlobalStrings::BackgroundBlack);
	ShowPrice();
	if (_offer.Token == nullptr)
	{
		return; // the card no longer exists
	}
	const IconPlace place = PlaceOf(_offer.Token->Category);
	ItemIcon->Holder().SetLocalScale({place.Scale, place.Scale, 1.0f});
	ItemIcon->Holder().SetLocalPosition({0.0f, place.Height, 0.0f});
	ShowStripe(*ItemRarity, *_offer.Token);
	ItemIcon->SetColor(GlobalStrings::ColorTransparent);
	_iconUrl = IconOf(*_offer.Token);
	_iconIsLoaded = false;
	LoadIcon();
}

void UiDailyOfferItem::ShowPrice()
{
	if (_offer.Type == DailyOffer::RewardType::Item && !_offer.Purchased)
	{
		Price->SetText(NewMenus::Utils::StrGetCashInColor(_offer.Cost, true));
		Button->SetInteractable(CanPay(_offer.Cost));
	}
}

void UiDailyOfferItem::LoadIcon()
{
	if (Holder().IsActive() && !_iconIsLoaded && !_iconUrl.empty())
	{
		StartTask(
		    NewMenus::Utils::LoadItemInternal(ItemIcon, _iconUrl, _requestHolder, true, [this] { OnIconLoaded(); }));
	}
}

void UiDailyOfferItem::OnIconLoaded()
{
	if (_offer.Purchased)
	{
		ItemIcon->SetMaterial(GrayOutMaterial);
	}
	// Some images are larger than the card.
	engine::SceneObject& picture = ItemIcon->Holder();
	const engine::Vector2 room = engine::UiRect::Get(*picture.Parent()).Size() / picture.LocalScale().X;
	const engine::Vector2 size = ItemIcon->Area().Size();
	if (size.X > room.X || size.Y > room.Y)
	{
		ItemCell::FitInto(*ItemIcon, room);
	}
	ItemIcon->SetColor(GlobalStrings::WhiteFull);
	_iconIsLoaded = true;
}

void UiDailyOfferItem::SetAsPurchased()
{
	Background->SetColor(GlobalStrings::White_12Opacity);
	for (const engine::Ref<engine::Label>& text : {Amount, Name, Price})
	{
		text->SetColor(GlobalStrings::GrayedOut);
	}
	CardsIcon->SetColor(GlobalStrings::GrayedOut);
	Button->SetInteractable(false);
	UpgradeBar->Holder().SetActive(false);
	Price->SetText(GetText(_isCurrency ? GlobalStrings::StrOfferClaimed : GlobalStrings::StrOfferPurchased));
	(_isCurrency ? CurrencyIcon : ItemRarity)->SetMaterial(GrayOutMaterial);
}

void UiDailyOfferItem::PurchaseOffer()
{
	if (engine::UiManager::AreClicksDisabled())
	{
		return;
	}
	MainMenuManager::PlayButtonSound();
	if (_isCurrency)
	{
		PfPlayerData::PurchaseDailyOffer(_offer, 0);
		SetAsPurchased();
	}
	else
	{
		_shopManager->OpenPurchaseDailyOfferPopup(_offer);
	}
}

// --- Confirmation dialog ---

void UiDailyOfferPurchase::Describe(engine::TypeDescription& outType)
{
	outType.Field("StripeIcon", &UiDailyOfferPurchase::StripeIcon);
	outType.Field("ItemIcon", &UiDailyOfferPurchase::ItemIcon);
	outType.Field("CardsIcon", &UiDailyOfferPurchase::CardsIcon);
	outType.Field("ItemName", &UiDailyOfferPurchase::ItemName);
	outType.Field("Amount", &UiDailyOfferPurchase::Amount);
	outType.Field("Price", &UiDailyOfferPurchase::Price);
	outType.Field("Button", &UiDailyOfferPurchase::Button);
	outType.Field("UpgradeBar", &UiDailyOfferPurchase::UpgradeBar);
	outType.Field("Hint", &UiDailyOfferPurchase::Hint);
	outType.Field("Carriers", &UiDailyOfferPurchase::Carriers);
	outType.Field("GreyscaleMaterial", &UiDailyOfferPurchase::GreyscaleMaterial);
	outType.Operation("Purchase", &UiDailyOfferPurchase::Purchase);
	outType.Operation("ClosePopup", &UiDailyOfferPurchase::ClosePopup);
	outType.Operation("BackToOffers", &UiDailyOfferPurchase::BackToOffers);
}

void UiDailyOfferPurchase::HandleEnabled()
{
	SetColors(GlobalStrings::WhiteFull, nullptr);
	Listen(PfPlayerData::OnAllReloaded, &UiDailyOfferPurchase::Refresh);
}

void UiDailyOfferPurchase::Refresh()
{
	SetColors(GlobalStrings::WhiteFull, nullptr);
	SetInfo(DailyOffer(_offer));
}

void UiDailyOfferPurchase::SetColors(const engine::Color& inColor, const std::shared_ptr<engine::Material>& inMaterial)
{
	for (const engine::Ref<engine::Label>& text : {Amount, ItemName, Price})
	{
		text->SetColor(inColor);
	}
	CardsIcon->SetColor(inColor);
	ItemIcon->SetMaterial(inMaterial);
	StripeIcon->SetMaterial(inMaterial);
}

void UiDailyOfferPurchase::SetInfo(const DailyOffer& inOffer)
{
	_offer = inOffer;
	_item = inOffer.Reward;
	_amount = inOffer.Amount;
	_cost = inOffer.Cost;
	UpgradeBar->SetWithId(_item);
	const bool isOwned = PfPlayerData::TokensInventory.Find(_item) != nullptr;
	Hint->SetKey(UpgradeBar->IsAtTop() ? "Shop_ForNothing" : isOwned ? "Shop_ForUpgrade" : "Shop_ForNewItem");
	Amount->SetText("x" + std::to_string(_amount));
	Price->SetText(NewMenus::Utils::StrGetCashInColor(_cost, true));
	Button->SetInteractable(CanPay(_cost));
	// The offer may have been bought since the shop was filled.
	const DailyOfferData* present = PfPlayerData::DailyOffers.Find(_offer.DealId);
	if (present == nullptr || present->Purchased)
	{
		SetAsPurchased();
	}
	if (_offer.Token != nullptr)
	{
		ItemName->SetText(NewMenus::Utils::StrItemName(_offer.Token->Token->ItemId));
		Carriers->SetText(UsersText(*_offer.Token));
		ShowStripe(*StripeIcon, *_offer.Token);
		StartTask(NewMenus::Utils::LoadItemInternal(ItemIcon, IconOf(*_offer.Token), _requestHolder, true));
	}
}

void UiDailyOfferPurchase::Purchase()
{
	MainMenuManager::PlayButtonSound();
	PfPlayerData::PurchaseDailyOffer(_offer, _cost);
	SetAsPurchased();
	UpgradeBar->CountUp(_item, _amount);
}

void UiDailyOfferPurchase::SetAsPurchased()
{
	SetColors(GlobalStrings::GrayedOut, GreyscaleMaterial);
	Button->SetInteractable(false);
	Price->SetText(GetText(GlobalStrings::StrOfferPurchased));
}

void UiDailyOfferPurchase::ClosePopup()
{
	if (!engine::UiManager::AreClicksDisabled())
	{
		engine::UiManager::SendGameEvent("OpenMainMenu");
	}
}

void UiDailyOfferPurchase::BackToOffers()
{
	if (!engine::UiManager::AreClicksDisabled())
	{
		ShopManager::OpenShop_DailyOffers();
	}
}
