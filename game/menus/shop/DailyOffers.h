#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/player/PlayerRecords.h"

#include <string>

namespace engine
{
class Button;
class Graphic;
class Label;
class Material;
struct Color;
} // namespace engine
class LocalizedText;
class ShopManager;
class UiUpgradeBar;

// Daily offer in the shop: free money, or cards for cash.
class UiDailyOfferItem final : public engine::Component
{
public:
	void Setup(const DailyOffer& inOffer, ShopManager& inShopManager);
	void PurchaseOffer();

	void HandleEnabled() override;
	void HandleDestroyed() override { _requestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowCurrency();
	void ShowCards();
	// Updated when the balance changes, because the player may now be able to pay.
	void ShowPrice();
	void SetAsPurchased();
	// Does nothing while the card is inactive.
	void LoadIcon();
	void OnIconLoaded();

	engine::Ref<engine::Label> Name;
	engine::Ref<engine::Label> Price;
	engine::Ref<engine::Label> Amount;
	engine::Ref<engine::Image> CurrencyIcon;
	engine::Ref<engine::Image> CardsIcon;
	engine::Ref<engine::RawImage> ItemIcon;
	engine::Ref<engine::Image> ItemRarity;
	engine::Ref<engine::Image> Background;
	engine::Ref<engine::Image> ButtonImage;
	engine::Ref<engine::Button> Button;
	engine::Ref<UiUpgradeBar> UpgradeBar;
	std::shared_ptr<engine::Material> GrayOutMaterial;

	DailyOffer _offer;
	SpriteLoader::RequestHolder _requestHolder;
	bool _isCurrency = false;
	std::string _iconUrl;
	engine::Ref<ShopManager> _shopManager;
	bool _iconIsLoaded = false;
};

// Confirmation dialog for buying cards.
class UiDailyOfferPurchase final : public engine::Component
{
public:
	void SetInfo(const DailyOffer& inOffer);
	void Purchase();
	void ClosePopup(); // also leaves the shop
	void BackToOffers();

	void HandleEnabled() override;
	void HandleDestroyed() override { _requestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	// Resets the dialog after the account was reloaded, for example because the backend has refused the purchase.
	void Refresh();
	void SetAsPurchased();
	void SetColors(const engine::Color& inColor, const std::shared_ptr<engine::Material>& inMaterial);

	engine::Ref<engine::Image> StripeIcon;
	engine::Ref<engine::RawImage> ItemIcon;
	engine::Ref<engine::Image> CardsIcon;
	engine::Ref<engine::Label> ItemName;
	engine::Ref<engine::Label> Amount;
	engine::Ref<engine::Label> Price;
	engine::Ref<engine::Button> Button;
	engine::Ref<UiUpgradeBar> UpgradeBar;
	engine::Ref<LocalizedText> Hint;
	engine::Ref<engine::Label> Carriers;
	std::shared_ptr<engine::Material> GreyscaleMaterial;

	DailyOffer _offer;
	std::string _item;
	int _amount = 0;
	int _cost = 0; // in cash
	SpriteLoader::RequestHolder _requestHolder;
};
