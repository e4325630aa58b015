#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "engine/ui/Pointer.h"
#include "game/backend/title/TitleRecords.h"

#include <vector>

namespace engine
{
class GridLayout;
class Label;
class ScrollView;
} // namespace engine

class UiItemInfo;
class UiToggleGroup;

// Inventory screen: all items of a category, owned ones first, then those that can be won. Seven tabs select the
// category.
class InventoryManager final : public engine::Component, public engine::ClickTarget
{
public:
	void OpenInventory();
	void CloseInventory();
	void TabSelected(int inTab);
	void LoadInventory(Category inCategory);
	void ClearGrid();
	static void ReturnToInventory();
	// Clicks outside the cells.
	void HandlePointerClick(const engine::PointerEvent& inEvent) override { ScrollAreaClicked(inEvent); }
	static void ScrollAreaClicked(const engine::PointerEvent& inEvent);
	void InfoSelectedLoadoutItem();

	static Category GetTabCategory(int inTab);

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	static int GetTabId(Category inCategory);

private:
	engine::Task LoadInventoryIenumerator(Category inCategory);
	engine::Task SetScroll();

	engine::Ref<engine::GridLayout> GridGroup;
	engine::Ref<engine::SceneObject> GridTransform;
	engine::Ref<UiToggleGroup> ToggleGroup;
	engine::Template TemplateItem;
	engine::Ref<UiItemInfo> ItemInfo;
	engine::Ref<engine::Label> CategoryText;
	engine::Ref<engine::ScrollView> Scroll;
	std::vector<TokenDataPtr> _itemsListInInventory;
	std::vector<TokenDataPtr> _itemsListNonInventory;
	int _selectedTab = 0;
	bool _gridLoaded = false;
	bool m_ReturnsFromItem = false; // back from item details: keep the tab
	engine::TaskHandle m_Loading;
};
