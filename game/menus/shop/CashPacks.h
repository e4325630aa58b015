#pragma once

#include "engine/core/Component.h"
#include "game/backend/title/TitleRecords.h"

#include <string>

namespace engine
{
class Button;
class Image;
class Label;
} // namespace engine
class ShopManager;

// Pack of cash or gold in the shop.
class UiPurchaseItem final : public engine::Component
{
public:
	void SetItem(CatalogItemPtr inItem, ShopManager& inShopManager, bool inIsHard);
	void PurchasePressed();

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Fill();
	void ShowPrice();

	engine::Ref<engine::Image> Icon;
	engine::Ref<engine::Label> Title;
	engine::Ref<engine::Label> Amount;
	engine::Ref<engine::Label> Price;
	engine::Ref<engine::Button> ButtonPurchase;
	CatalogItemPtr _itemId;
	bool IsHardCurrency = false;
	engine::Ref<ShopManager> _shopManager;
	bool _setGoldPrice = false;
};

// Confirmation dialog for buying a pack of cash.
class UiCashPurchasePopup final : public engine::Component
{
public:
	void Setup(const std::string& inItemId);
	void OnPurchase();
	// Does nothing, because the button's event returns to the shop.
	void Close() {}

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> Icon;
	engine::Ref<engine::Label> Title;
	engine::Ref<engine::Label> CashQuant;
	engine::Ref<engine::Label> GoldPrice;
	std::string _itemId;
	bool _hasGold = false;
	bool _canPurchase = false; // allows one purchase each time it is shown
	int _cost = 0;             // in gold
};
