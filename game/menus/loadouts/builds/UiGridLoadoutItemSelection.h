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

// Offers to equip the selected cell, or to read about it. One cell is selected in all grids together.
class UiGridLoadoutItemSelection final : public GridSelectionOverlay
{
public:
	bool DoOverrideButtons = false; // the grid says what the buttons are called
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

	engine::Ref<engine::SceneObject> MenuFull; // for what can be equipped
	engine::Ref<engine::SceneObject> MenuInfo; // for what the player doesn't own
	engine::Ref<engine::SceneObject> ButtonsBig;
	engine::Ref<engine::SceneObject> ButtonsSmall;
	// The narrow ones, then the wide ones.
	std::vector<engine::Ref<engine::Button>> EquipButtons;
	std::vector<engine::Ref<engine::Label>> EquipButtonTexts;
	std::vector<engine::Ref<engine::Label>> InfoButtonTexts;

	static inline engine::Ref<UiLoadoutGridItemNew> _selectedItem;
};
