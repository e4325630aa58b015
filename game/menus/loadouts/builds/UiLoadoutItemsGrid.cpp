#include "game/menus/loadouts/builds/UiLoadoutItemsGrid.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiLoadoutItemsGrid> ITEMS_GRID("UiLoadoutItemsGrid");
const engine::Registration<UiLoadoutCustomGrid> CUSTOM_GRID("UiLoadoutCustomGrid");

} // namespace

// --- Base class ---

void LoadoutGridBase::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("Container", &LoadoutGridBase::Container);
	outType.Field("TemplateItemBig", &LoadoutGridBase::TemplateItemBig);
	outType.Field("Scroll", &LoadoutGridBase::Scroll);
	outType.Operation("ScrollAreaClicked", &LoadoutGridBase::ScrollAreaClicked);
}

void LoadoutGridBase::ClearGrid()
{
	_selectableItems.clear();
	Ui::Common::UiTools::EmptyList(*Container);
}

void LoadoutGridBase::HandlePointerClick(const engine::PointerEvent&)
{
	ScrollAreaClicked();
}

void LoadoutGridBase::ScrollAreaClicked()
{
	UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
}

UiLoadoutGridItemNew& LoadoutGridBase::AddCell()
{
	return *TemplateItemBig.Instantiate(Container.Get())->GetComponent<UiLoadoutGridItemNew>();
}

void LoadoutGridBase::MarkEquipped(const std::string& inItemId)
{
	for (const engine::Ref<UiLoadoutGridItemNew>& cell : _selectableItems)
	{
		if (cell)
		{
			cell->SetEquiped(cell->ItemId == inItemId);
		}
	}
	_equippedItem = inItemId;
}

engine::Task LoadoutGridBase::SetScroll()
{
	co_await engine::EndOfFrame();
	engine::UiRect& content = *Scroll->Content();
	Scroll->SetEnabled(content.Size().Y > engine::UiRect::Get(Scroll->Holder()).Size().Y);
	content.SetAnchoredPosition({});
}

// --- Items ---

void UiLoadoutItemsGrid::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("GridGroup", &UiLoadoutItemsGrid::GridGroup);
	outType.Operation("UseSelectedLoadoutItem", &UiLoadoutItemsGrid::UseSelectedLoadoutItem);
}

void UiLoadoutItemsGrid::LoadItemList(const std::string& inEquippedId, TokenList inOwned, TokenList inNotOwned,
                                      OnSelection inOnSelection)
{
	_itemsListInInventory = std::move(inOwned);
	_itemsListNonInventory = std::move(inNotOwned);
	_onSelection = std::move(inOnSelection);
	StartTask(LoadLoadoutsGridManagerIenumerator(inEquippedId));
}

engine::Task UiLoadoutItemsGrid::LoadLoadoutsGridManagerIenumerator(std::string inEquippedId)
{
	const TokenDataPtr token = PfGameData::GetTokensData(inEquippedId);
	if (token == nullptr)
	{
		co_return;
	}
	UiManager::Show("BuildConfigInventory");
	if (_equippedItem == inEquippedId)
	{
		co_return;
	}
	_equippedItem = inEquippedId;
	co_await engine::EndOfFrame();
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		const bool isBig = token->Category == Category::Primary;
		engine::UiMargins padding = GridGroup->Padding();
		padding.Left = static_cast<float>(isBig ? assets->PaddingBig : assets->PaddingSmall);
		GridGroup->SetPadding(padding);
		GridGroup->SetCellSize(isBig ? assets->CellSizeBig : assets->CellSizeSmall);
		GridGroup->SetSpacing(isBig ? assets->SpacingBig : assets->SpacingSmall);
	}
	Fill(inEquippedId);
	StartTask(SetScroll());
}

void UiLoadoutItemsGrid::Fill(const std::string& inEquippedId)
{
	ClearGrid();
	const auto comesFirst = [](const TokenDataPtr& inA, const TokenDataPtr& inB) {
		return inA->CompareTo(inB.get()) < 0;
	};
	std::stable_sort(_itemsListInInventory.begin(), _itemsListInInventory.end(), comesFirst);
	std::stable_sort(_itemsListNonInventory.begin(), _itemsListNonInventory.end(), comesFirst);
	const auto onClick = [this](const std::string& inId) { OnItemSelected(inId); };
	for (const TokenDataPtr& token : _itemsListInInventory)
	{
		UiLoadoutGridItemNew& cell = AddCell();
		cell.SetItem(token, token->Token->ItemId == inEquippedId, onClick);
		_selectableItems.emplace_back(cell);
	}
	for (const TokenDataPtr& token : _itemsListNonInventory)
	{
		AddCell().SetItem(token, false, onClick);
	}
}

void UiLoadoutItemsGrid::UpdateEquippedItem(const std::string& inItemId)
{
	MarkEquipped(inItemId);
	OnItemSelected(inItemId);
}

void UiLoadoutItemsGrid::OnItemSelected(const std::string& inItemId)
{
	if (_onSelection)
	{
		_onSelection(inItemId);
	}
}

void UiLoadoutItemsGrid::UseSelectedLoadoutItem()
{
	UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
}

void UiLoadoutItemsGrid::HandleDisabled()
{
	ClearGrid();
	_itemsListInInventory.clear();
	_itemsListNonInventory.clear();
	_equippedItem.clear();
	_onSelection = {};
}

// --- Skins, poses and masks ---

void UiLoadoutCustomGrid::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("ItemSelection", &UiLoadoutCustomGrid::ItemSelection);
	outType.Operation("UseSelectedSkin", &UiLoadoutCustomGrid::UseSelectedSkin);
}

void UiLoadoutCustomGrid::LoadItemList(const std::string& inEquippedId, TokenList inItems, OnSkinSelect inOnSkinSelect)
{
	_itemsList = std::move(inItems);
	_onSkinSelect = std::move(inOnSkinSelect);
	StartTask(LoadLoadoutsGridManagerIenumerator(inEquippedId));
}

engine::Task UiLoadoutCustomGrid::LoadLoadoutsGridManagerIenumerator(std::string inEquippedId)
{
	UiManager::Show("BuildCustomInventory");
	if (_equippedItem == inEquippedId)
	{
		co_return;
	}
	_equippedItem = inEquippedId;
	co_await engine::EndOfFrame();
	ItemSelection->overrideIsBigButtons = false;
	Fill(inEquippedId);
	StartTask(SetScroll());
}

void UiLoadoutCustomGrid::Fill(const std::string& inEquippedId)
{
	ClearGrid();
	const auto onClick = [this](const std::string& inId) { OnItemSelected(inId); };
	for (const TokenDataPtr& token : _itemsList)
	{
		UiLoadoutGridItemNew& cell = AddCell();
		ItemSelection->overrideInfoText = GetText(GlobalStrings::StrViewButton);
		switch (token->Category)
		{
		case Category::Primary:
		case Category::Secondary:
		case Category::Armor:
			cell.SetSkin(token, token->ItemID == inEquippedId, onClick);
			ItemSelection->overrideButtonText = GetText(GlobalStrings::StrApplyButton);
			break;
		case Category::Character:
			cell.SetPose(token, token->ItemID == inEquippedId, onClick);
			ItemSelection->overrideButtonText = GetText(GlobalStrings::StrEquip);
			break;
		case Category::Mask:
			cell.SetItem(token, token->Token->ItemId == inEquippedId, onClick);
			ItemSelection->overrideButtonText = GetText(GlobalStrings::StrEquip);
			break;
		default:
			continue;
		}
		_selectableItems.emplace_back(cell);
	}
}

TokenDataPtr UiLoadoutCustomGrid::GetTokenFromId(const std::string& inId) const
{
	const auto found = std::find_if(_itemsList.begin(), _itemsList.end(), [&inId](const TokenDataPtr& inToken) {
		return (inToken->Category == Category::Mask && inToken->Token->ItemId == inId) || inToken->ItemID == inId;
	});
	if (found == _itemsList.end())
	{
		engine::Log::Warning("TOKEN NOT FOUND: {}", inId);
		return nullptr;
	}
	return *found;
}

void UiLoadoutCustomGrid::UpdateEquippedItem(const std::string& inItemId)
{
	MarkEquipped(inItemId);
	OnItemSelected(inItemId);
}

void UiLoadoutCustomGrid::OnItemSelected(const std::string& inId)
{
	if (_onSkinSelect)
	{
		_onSkinSelect(GetTokenFromId(inId));
	}
}

void UiLoadoutCustomGrid::UseSelectedSkin()
{
	UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
}

void UiLoadoutCustomGrid::Close()
{
	ClearGrid();
	_itemsList.clear();
	_equippedItem.clear();
	_onSkinSelect = {};
}
