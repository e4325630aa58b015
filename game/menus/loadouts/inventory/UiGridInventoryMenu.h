#pragma once

#include "game/menus/loadouts/GridSelectionOverlay.h"

class UiGridInventoryItem;

// Overlay on the selected cell of the inventory, with a button for the item's details.
class UiGridInventoryMenu final : public GridSelectionOverlay
{
public:
	static UiGridInventoryItem* SelectedItem() { return _selectedItem.Get(); }
	static void SetSelectedItem(UiGridInventoryItem* inItem);
	void CancelPressed() { SetSelectedItem(nullptr); }
	void Scrollmoved();

	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> Menu;

	static inline engine::Ref<UiGridInventoryItem> _selectedItem;
};
