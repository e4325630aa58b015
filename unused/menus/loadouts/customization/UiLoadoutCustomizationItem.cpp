/*
 * Fills a slot with the images of an item and its skin and reports clicks on it. SetupItem takes
 * the token, starts both image loads and stores the callback with its ID; OnClicked later hands
 * that ID back. The slot doesn't select itself: its owner has to call SetSelected.
 */
#include "unused/menus/loadouts/customization/UiLoadoutCustomizationItem.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiManager.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPictures.h"

using engine::UiManager;

namespace
{

const engine::Registration<UiLoadoutCustomizationItem> CUSTOMIZATION_ITEM("UiLoadoutCustomizationItem");

} // namespace

void UiLoadoutCustomizationItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("ItemCategory", &UiLoadoutCustomizationItem::ItemCategory);
	outType.Field("ItemIcon", &UiLoadoutCustomizationItem::ItemIcon);
	outType.Field("SkinIcon", &UiLoadoutCustomizationItem::SkinIcon);
	outType.Field("Background", &UiLoadoutCustomizationItem::Background);
	outType.Field("Highlighted", &UiLoadoutCustomizationItem::Highlighted);
	outType.Field("Corners", &UiLoadoutCustomizationItem::Corners);
	outType.Operation("OnClicked", &UiLoadoutCustomizationItem::OnClicked);
}

void UiLoadoutCustomizationItem::HandleDestroyed()
{
	// Each image has its own request holder, so both need to be emptied when the slot goes away.
	m_RequestHolder.CleanUpAndAssign(nullptr);
	m_SkinRequestHolder.CleanUpAndAssign(nullptr);
}

void UiLoadoutCustomizationItem::SetupItem(const TokenDataPtr& inToken, int inSkinId, int inToggleId, OnClick inOnClick)
{
	// Without a token the slot keeps its previous item, ID and callback.
	if (inToken == nullptr)
	{
		engine::Log::Error("Load item failer!");
		return;
	}
	// Must come first: it sets _itemId, from which the path of the skin image is built. Skin 3 of
	// an item gives its ID followed by "_palette_3".
	UpdateItem(*inToken);
	// Masks load no palette image here, so SkinIcon is left as it was.
	if (ItemCategory != ::Category::Mask)
	{
		StartTask(NewMenus::Utils::LoadItemInternal(
		    SkinIcon, GlobalStrings::SkinPalettesPath + _itemId + "_palette_" + std::to_string(inSkinId),
		    m_SkinRequestHolder));
	}
	_toggleId = inToggleId;
	_onClick = std::move(inOnClick);
}

void UiLoadoutCustomizationItem::UpdateItem(const TokenData& inToken)
{
	StartTask(NewMenus::Utils::LoadItemInternal(ItemIcon, inToken.Token->ItemImageUrl, m_RequestHolder, true));
	// Group follows the token, but ItemCategory doesn't: it keeps the value of its described
	// field.
	Group = inToken.Group;
	_itemId = inToken.Token->ItemId;
}

void UiLoadoutCustomizationItem::SetSelected(bool inIsSelected)
{
	_isSelected = inIsSelected;
	Background->SetColor(inIsSelected ? GlobalStrings::BackgroundCommonBlue : GlobalStrings::BackgroundBlack);
	Highlighted->SetActive(inIsSelected);
	// The corners mark unselected slots, so they and the highlight are never switched on together.
	Corners->SetActive(!inIsSelected);
}

void UiLoadoutCustomizationItem::OnClicked()
{
	// A selected slot ignores clicks, so the callback isn't repeated for the current choice.
	if (!UiManager::AreClicksDisabled() && !_isSelected && _onClick)
	{
		UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
		_onClick(_toggleId);
	}
}
