#include "game/menus/loadouts/inventory/UiGridInventoryItem.h"

#include "engine/core/Fields.h"
#include "engine/core/Storage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/inventory/UiGridInventoryMenu.h"
#include "game/menus/loadouts/inventory/UiItemInfoParts.h"

using engine::Preferences;

namespace
{

const engine::Registration<UiGridInventoryItem> GRID_INVENTORY_ITEM("UiGridInventoryItem");

std::string NewItemKey(const std::string& inItemId)
{
	return GlobalStrings::PrefsNewItemPrefix + inItemId;
}

} // namespace

void UiGridInventoryItem::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("Upgrade", &UiGridInventoryItem::Upgrade);
	outType.Field("CardsNumber", &UiGridInventoryItem::CardsNumber);
	outType.Field("CardsNumberFill", &UiGridInventoryItem::CardsNumberFill);
	outType.Field("CardsNumberFull", &UiGridInventoryItem::CardsNumberFull);
	outType.Field("Upgradable", &UiGridInventoryItem::Upgradable);
	outType.Field("NewItem", &UiGridInventoryItem::NewItem);
	outType.Operation("IsClicked", &UiGridInventoryItem::IsClicked);
}

void UiGridInventoryItem::MarkAsMissing(const std::string& inItemId)
{
	// Each write goes to the disk, so skip needless ones.
	if (!Preferences::Has(NewItemKey(inItemId)))
	{
		Preferences::SetNumber(NewItemKey(inItemId), 1);
	}
}

void UiGridInventoryItem::SetItem(const TokenDataPtr& inToken)
{
	ItemId = inToken->Token->ItemId;
	IsNotOwned = !PfPlayerData::TokensInventory.Contains(ItemId);
	Name->SetText(NewMenus::Utils::StrItemName(ItemId));
	ShowRarity(inToken->Rarity);
	RarityName->SetText(GlobalAssets::GetRarityName(inToken->Rarity));
	ChoosePicture(*inToken, inToken->Category == Category::Primary);
	AppearWithItem();
	NewItem->SetActive(!IsNotOwned && Preferences::Has(NewItemKey(ItemId)));
	Background->SetColor(IsNotOwned ? GlobalStrings::LoadoutGridItemDisabled : GlobalStrings::LoadoutGridItemNormal);
	FillInventoryData(*inToken);
}

void UiGridInventoryItem::FillInventoryData(const TokenData& inToken)
{
	Level->SetText({});
	Upgrade->SetActive(false);
	Upgradable->SetActive(false);
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(ItemId);
	ShowOwned(inToken, owned != nullptr);
	if (owned == nullptr || inToken.Category == Category::Mask)
	{
		return;
	}
	Level->SetText(std::to_string(owned->Level));
	const std::optional<UpgradePrice> price = UpgradePrice::Of(inToken, owned->Level);
	if (!price)
	{
		return;
	}
	const bool isEnough = owned->NumTokens >= price->Cards;
	Upgrade->SetActive(true);
	CardsNumber->SetText(std::to_string(owned->NumTokens) + GlobalStrings::Slash + std::to_string(price->Cards));
	CardsNumberFill->SetFillAmount(static_cast<float>(owned->NumTokens) / static_cast<float>(price->Cards));
	CardsNumberFill->Holder().SetActive(!isEnough);
	CardsNumberFull->Holder().SetActive(isEnough);
	Upgradable->SetActive(isEnough);
}

void UiGridInventoryItem::IsClicked()
{
	if (Preferences::Has(NewItemKey(ItemId)) && !IsNotOwned)
	{
		Preferences::Delete(NewItemKey(ItemId));
	}
	NewItem->SetActive(false);
	UiGridInventoryMenu::SetSelectedItem(this);
}
