#pragma once

#include "game/menus/loadouts/GridSelectionOverlay.h"

#include <string>
#include <vector>

namespace engine
{
class Button;
class Label;
} // namespace engine

class UiLoadoutGridItemNew;

// Buttons on the selected cell: equip, or show details. Only one cell is selected across all grids.
class UiGridLoadoutItemSelection final : public GridSelectionOverlay
{
public:
	bool DoOverrideButtons = false; // use the texts and size below
	std::string overrideButtonText;
	bool overrideIsBigButtons = false;
	std::string overrideInfoText;

	static UiLoadoutGridItemNew* SelectedItem() { return _selectedItem.Get(); }
	static void SetSelectedItem(UiLoadoutGridItemNew* inItem);
	void CancelPressed() { SetSelectedItem(nullptr); }

	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void SetButtons();

	engine::Ref<engine::SceneObject> MenuFull; // for items that can be equipped
	engine::Ref<engine::SceneObject> MenuInfo; // for items that the player doesn't own
	engine::Ref<engine::SceneObject> ButtonsBig;
	engine::Ref<engine::SceneObject> ButtonsSmall;
	// 0: narrow buttons, 1: wide ones.
	std::vector<engine::Ref<engine::Button>> EquipButtons;
	std::vector<engine::Ref<engine::Label>> EquipButtonTexts;
	std::vector<engine::Ref<engine::Label>> InfoButtonTexts;

	static inline engine::Ref<UiLoadoutGridItemNew> _selectedItem;
};
