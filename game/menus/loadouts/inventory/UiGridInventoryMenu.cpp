#include "game/menus/loadouts/inventory/UiGridInventoryMenu.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiManager.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/loadouts/inventory/UiGridInventoryItem.h"

namespace
{

const engine::Registration<UiGridInventoryMenu> GRID_INVENTORY_MENU("UiGridInventoryMenu");

} // namespace

void UiGridInventoryMenu::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("Menu", &UiGridInventoryMenu::Menu);
	outType.Operation("CancelPressed", &UiGridInventoryMenu::CancelPressed);
	outType.Operation("Scrollmoved", &UiGridInventoryMenu::Scrollmoved);
}

void UiGridInventoryMenu::SetSelectedItem(UiGridInventoryItem* inItem)
{
	if (_selectedItem)
	{
		_selectedItem->ShowBorder(true);
	}
	if (inItem != nullptr)
	{
		inItem->ShowBorder(false);
	}
	_selectedItem = inItem;
}

void UiGridInventoryMenu::HandleEnabled()
{
	SetSelectedItem(nullptr);
	_oldSelectedIndex = -1;
}

void UiGridInventoryMenu::HandleDisabled()
{
	SetSelectedItem(nullptr);
	StopScrolling();
}

void UiGridInventoryMenu::Scrollmoved()
{
	if (_selectedItem)
	{
		Holder().SetPosition(_selectedItem->Holder().Position());
	}
}

void UiGridInventoryMenu::HandleLateUpdate()
{
	if (!_selectedItem)
	{
		Menu->SetActive(false);
		return;
	}
	const int index = _selectedItem->Holder().SiblingIndex();
	if (!Menu->IsActiveSelf() || index != _oldSelectedIndex)
	{
		engine::UiManager::PlaySound(GlobalStrings::SoundSelectionNext);
		Menu->SetActive(true);
		GoTo(_selectedItem->Holder());
	}
	Scrollmoved();
	_oldSelectedIndex = index;
}
