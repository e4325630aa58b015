#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiGridLoadoutItemSelection> LOADOUT_ITEM_SELECTION("UiGridLoadoutItemSelection");

} // namespace

void UiGridLoadoutItemSelection::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("MenuFull", &UiGridLoadoutItemSelection::MenuFull);
	outType.Field("MenuInfo", &UiGridLoadoutItemSelection::MenuInfo);
	outType.Field("ButtonsBig", &UiGridLoadoutItemSelection::ButtonsBig);
	outType.Field("ButtonsSmall", &UiGridLoadoutItemSelection::ButtonsSmall);
	outType.Field("EquipButtons", &UiGridLoadoutItemSelection::EquipButtons);
	outType.Field("EquipButtonTexts", &UiGridLoadoutItemSelection::EquipButtonTexts);
	outType.Field("InfoButtonTexts", &UiGridLoadoutItemSelection::InfoButtonTexts);
	outType.Field("DoOverrideButtons", &UiGridLoadoutItemSelection::DoOverrideButtons);
	outType.Operation("CancelPressed", &UiGridLoadoutItemSelection::CancelPressed);
}

void UiGridLoadoutItemSelection::SetSelectedItem(UiLoadoutGridItemNew* inItem)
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

void UiGridLoadoutItemSelection::HandleEnabled()
{
	SetSelectedItem(nullptr);
	_oldSelectedIndex = -1;
}

void UiGridLoadoutItemSelection::HandleDisabled()
{
	SetSelectedItem(nullptr);
	StopScrolling();
}

void UiGridLoadoutItemSelection::HandleLateUpdate()
{
	// A selected cell of another grid has the overlay of that grid.
	const bool isMine = _selectedItem && _selectedItem->Holder().IsInSubtreeOf(ScrollContentTrans->Holder());
	if (!isMine)
	{
		MenuFull->SetActive(false);
		MenuInfo->SetActive(false);
		return;
	}
	const int index = _selectedItem->Holder().SiblingIndex();
	if ((!MenuFull->IsActiveSelf() && !MenuInfo->IsActiveSelf()) || index != _oldSelectedIndex)
	{
		MenuInfo->SetActive(_selectedItem->IsDisabled());
		MenuFull->SetActive(!_selectedItem->IsDisabled());
		GoTo(_selectedItem->Holder());
		SetButtons();
	}
	Holder().SetPosition(_selectedItem->Holder().Position());
	_oldSelectedIndex = index;
}

void UiGridLoadoutItemSelection::SetButtons()
{
	const bool isEquipped = _selectedItem->IsEquipped;
	const bool isWide =
	    DoOverrideButtons ? overrideIsBigButtons : _rectTransform->Size().X >= ScrollRectTrans->Size().X * 0.5f;
	ButtonsBig->SetActive(isWide);
	ButtonsSmall->SetActive(!isWide);
	const std::size_t kind = isWide ? 1 : 0;
	EquipButtons[kind]->SetInteractable(!isEquipped);
	EquipButtons[kind]->GetComponent<engine::Image>()->SetColor(isEquipped ? GlobalStrings::ButtonDisabledBG
	                                                                       : GlobalStrings::ButtonOrangeBG);
	EquipButtonTexts[kind]->SetColor(isEquipped ? GlobalStrings::White_HalfOpacity : GlobalStrings::WhiteFull);
	EquipButtonTexts[kind]->SetText(DoOverrideButtons
	                                    ? overrideButtonText
	                                    : GetText(isEquipped ? GlobalStrings::StrEquipped : GlobalStrings::StrEquip));
	InfoButtonTexts[kind]->SetText(DoOverrideButtons ? overrideInfoText : GetText(GlobalStrings::StrInfoButton));
}
