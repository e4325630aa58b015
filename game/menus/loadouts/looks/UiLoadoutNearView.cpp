#include "game/menus/loadouts/looks/UiLoadoutCustomization.h"

#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/menus/format/MenuUtils.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/loadouts/builds/UiLoadoutItemsGrid.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/loadouts/looks/UiSkinSelection.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

#include <utility>

using engine::UiManager;

// The near view of the customisation, where the player tries things on before he takes one.

void UiLoadoutCustomization::OnInfoButtonSelected()
{
	const UiLoadoutGridItemNew* cell = UiGridLoadoutItemSelection::SelectedItem();
	if (cell == nullptr)
	{
		return;
	}
	const std::string id = cell->ItemId;
	ZoomObjects(true);
	StartTask(ShowPaletteGrid(id, ItemGrid->ItemsList()));
}

engine::Task UiLoadoutCustomization::ShowPaletteGrid(std::string inSelectedId, TokenList inEntries)
{
	PaletteGrid->Holder().SetActive(true);
	co_await engine::EndOfFrame();
	PaletteGrid->LoadItemList(
	    inSelectedId, std::move(inEntries),
	    [this](const std::string& inItem, int inSkin) { OnSkinPaletteSelected(inItem, inSkin); }, true);
}

void UiLoadoutCustomization::SlidePanels(bool inIsOut, double inSeconds)
{
	constexpr float OUT_OF_SIGHT = -2000.0f;
	const std::pair<engine::SceneObject*, float> panels[] = {
	    {ConfigPanel.Get(), _configStartPos}, {InfoPanel.Get(), _configStartPos}, {TabsPanel.Get(), _tabsStartPos}};
	for (std::size_t i = 0; i < std::size(panels); ++i)
	{
		m_Slides[i].Stop();
		const auto& [panel, start] = panels[i];
		m_Slides[i] = engine::Tween::MoveXTo(*panel, inIsOut ? OUT_OF_SIGHT : start, inSeconds);
	}
}

void UiLoadoutCustomization::ZoomObjects(bool inIsIn)
{
	constexpr float SECONDS = 0.35f;
	constexpr double PANEL_SECONDS = 0.25;
	_screen = CustomScreen::Zoomed;
	if (inIsIn)
	{
		const Category category = UiGridLoadoutItemSelection::SelectedItem()->Category;
		_zoomIsCharacter = category == Category::Armor || category == Category::Character;
		UiManager::Hide("BuildCustomInventory");
	}
	if (_zoomIsCharacter)
	{
		ObjectsManager->CharacterMove(
		    SECONDS, (inIsIn ? ObjectsManager->ZoomShow : ObjectsManager->ConfigShow)->LocalPosition());
	}
	else
	{
		ItemsManager->ItemPreviewEnter(ItemsManager->m_ItemRoot->LocalPosition(),
		                               (inIsIn ? ItemsManager->ZoomShow : ItemsManager->ConfigShow)->LocalPosition(),
		                               SECONDS);
	}
	SlidePanels(inIsIn, PANEL_SECONDS);
}

void UiLoadoutCustomization::OnSkinPaletteSelected(const std::string& inItemId, int inSkinId)
{
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	if (token == nullptr)
	{
		return;
	}
	// A pose's entry has its character's card.
	_currentSkinTokenGrid = token;
	switch (token->Category)
	{
	case Category::Primary:
	case Category::Secondary:
		if (inSkinId == _currentSkinIdGrid)
		{
			return;
		}
		ItemsManager->SetSkin(*token, inSkinId);
		break;
	case Category::Armor:
		if (Build().Armor != NO_ARMOUR)
		{
			ObjectsManager->ChangeArmorSkin(Build().Character, inSkinId);
		}
		break;
	case Category::Character:
		ObjectsManager->ChangeCurrentPose(inSkinId);
		break;
	case Category::Mask:
		if (inItemId == _lastSkinTokenGridId)
		{
			return;
		}
		ShowItem(token, 0);
		break;
	default:
		break;
	}
	_currentSkinIdGrid = inSkinId;
	_lastSkinTokenGridId = inItemId;
}

void UiLoadoutCustomization::ApplySkinAndClose()
{
	if (_currentSkinTokenGrid == nullptr)
	{
		TryClose();
		return;
	}
	LoadoutBuildData& build = Build();
	const Category category = _currentSkinTokenGrid->Category;
	if (int* skin = SkinOf(category))
	{
		if (*skin != _currentSkinIdGrid)
		{
			*skin = _currentSkinIdGrid;
			ShowSkinIcon(category);
		}
	}
	else if (category == Category::Character && build.PoseId != _currentSkinIdGrid)
	{
		build.PoseId = _currentSkinIdGrid;
		SelectedSlot().UpdatePose(build.PoseId);
	}
	else if (category == Category::Mask && build.Mask != _currentSkinTokenGrid->Token->ItemId)
	{
		build.Mask = _currentSkinTokenGrid->Token->ItemId;
		SelectedSlot().UpdateItem(*_currentSkinTokenGrid);
		ItemName->SetText(NewMenus::Utils::StrItemName(build.Mask));
	}
	TryClose();
}

void UiLoadoutCustomization::OnReturnFromSkinSelection(int inToggleId)
{
	MarkSelected(inToggleId);
	const UiLoadoutBuildItem& slot = SelectedSlot();
	const Category category = slot.ItemCategory;
	FillCustomizationGrid(category, slot.ItemId());
	ShowSkinName(category);
	const TokenDataPtr tried = std::exchange(_currentSkinTokenGrid, nullptr);
	if (category == Category::Character)
	{
		if (Build().PoseId != _currentSkinIdGrid)
		{
			ObjectsManager->ChangeCurrentPose(Build().PoseId);
		}
		return;
	}
	const int skin = GetCurrentSkin(category);
	const bool isOtherMask = category == Category::Mask && tried != nullptr && tried->Token->ItemId != slot.ItemId();
	_lastSkinTokenGridId = category == Category::Mask ? slot.ItemId() : _lastSkinTokenGridId;
	if (category == Category::Armor)
	{
		// He wears it: there is no item to be shown again.
		if (skin != _currentSkinIdGrid && Build().Armor != NO_ARMOUR)
		{
			ObjectsManager->ChangeArmorSkin(Build().Character, skin);
		}
	}
	else if (isOtherMask || skin != _currentSkinIdGrid)
	{
		ShowItem(PfGameData::FindToken(slot.ItemId()), skin);
	}
	_currentSkinIdGrid = skin;
}
