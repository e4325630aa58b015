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

// A pack of cash or gold on its tab of the shop.
class UiPurchaseItem final : public engine::Component
{
public:
	void SetItem(CatalogItemPtr inItem, ShopManager& inShopManager, bool inIsHard);
	void PurchasePressed();

	void HandleEnabled() override;
	void HandleDisabled() override;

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

// Asks once more before a pack of cash is bought.
class UiCashPurchasePopup final : public engine::Component
{
public:
	void Setup(const std::string& inItemId);
	void OnPurchase();
	// The button's event leads back to the shop.
	void Close() {}

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> Icon;
	engine::Ref<engine::Label> Title;
	engine::Ref<engine::Label> CashQuant;
	engine::Ref<engine::Label> GoldPrice;
	std::string _itemId;
	bool _hasGold = false;
	bool _canPurchase = false; // once each time it is shown
	int _cost = 0;             // gold
};
