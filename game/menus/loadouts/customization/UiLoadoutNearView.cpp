#include "game/menus/loadouts/customization/UiLoadoutCustomization.h"

#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/title/PfGameData.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/loadouts/builds/UiLoadoutItemsGrid.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/loadouts/customization/UiSkinSelection.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

#include <iterator>
#include <utility>

using engine::UiManager;

// The close-up of the customization: the player previews skins, poses and masks before choosing one.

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
	// Relative to the right edge of the screen, where the panels are, whatever shape the window has.
	constexpr float OUT_OF_SIGHT = 1000.0f;
	const std::pair<engine::Ref<engine::UiRect>, float> panels[] = {
	    {ConfigPanel, _configStartPos}, {InfoPanel, m_InfoStartPos}, {TabsPanel, _tabsStartPos}};
	for (std::size_t i = 0; i < std::size(panels); ++i)
	{
		m_Slides[i].Stop();
		const auto& [panel, start] = panels[i];
		m_Slides[i] = engine::Tween::Number(panel->AnchoredPosition().X, inIsOut ? OUT_OF_SIGHT : start, inSeconds,
		                                    [rect = panel](float inX) {
			                                    rect->SetAnchoredPosition({inX, rect->AnchoredPosition().Y});
		                                    });
		m_Slides[i].SetTarget(*panel);
	}
}

void UiLoadoutCustomization::ZoomObjects(bool inIsIn)
{
	constexpr float SECONDS = 0.35f;
	constexpr double PANEL_SECONDS = 0.25;
	_screen = CustomScreen::Zoomed;
	if (inIsIn)
	{
		UiManager::Hide("BuildCustomInventory");
	}
	if (m_Shown.IsWorn())
	{
		const engine::Ref<engine::SceneObject>& nearPlace =
		    m_Shown.Kind == Category::Character ? ObjectsManager->PoseShow : ObjectsManager->ZoomShow;
		ObjectsManager->CharacterMove(SECONDS, (inIsIn ? nearPlace : ObjectsManager->ConfigShow)->LocalPosition());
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
	// For a pose, inItemId is the character's ID.
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	if (token == nullptr)
	{
		return;
	}
	const Look wanted{token->Category, inItemId, inSkinId};
	if (wanted != m_Shown)
	{
		Show(wanted);
	}
}

void UiLoadoutCustomization::ApplySkinAndClose()
{
	if (m_Shown != LookOfBuild(m_Shown.Kind))
	{
		ApplyLook(m_Shown);
	}
	TryClose();
}

void UiLoadoutCustomization::OnReturnFromSkinSelection(int inToggleId)
{
	MarkSelected(inToggleId);
	const UiLoadoutBuildItem& slot = SelectedSlot();
	FillCustomizationGrid(slot.ItemCategory, slot.ItemId());
	ShowSkinName(slot.ItemCategory);
	if (const Look own = LookOfBuild(slot.ItemCategory); own != m_Shown)
	{
		Show(own);
	}
}
