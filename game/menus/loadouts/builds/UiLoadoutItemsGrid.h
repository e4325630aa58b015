#pragma once

#include "engine/core/Task.h"
#include "engine/core/Template.h"
#include "engine/ui/Pointer.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>
#include <vector>

namespace engine
{
class GridLayout;
class ScrollView;
} // namespace engine

class UiGridLoadoutItemSelection;
class UiLoadoutGridItemNew;

// Base class of the two loadout grids. A tap outside the cells deselects the selected one.
class LoadoutGridBase : public engine::Component, public engine::ClickTarget
{
public:
	using TokenList = std::vector<TokenDataPtr>;

	void ClearGrid();
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;
	void ScrollAreaClicked();

protected:
	UiLoadoutGridItemNew& AddCell();
	void MarkEquipped(const std::string& inItemId);
	// Enables scrolling if the list doesn't fit, and scrolls to its beginning.
	engine::Task SetScroll();
	static void DescribeBase(engine::TypeDescription& outType);

	engine::Ref<engine::SceneObject> Container;
	engine::Template TemplateItemBig;
	engine::Ref<engine::ScrollView> Scroll;
	std::vector<engine::Ref<UiLoadoutGridItemNew>> _selectableItems; // those that can be equipped
	std::string _equippedItem;                                       // ID of the one marked as equipped
};

// Items for one slot of a build: owned ones first, then those that can be won.
class UiLoadoutItemsGrid final : public LoadoutGridBase
{
public:
	using OnSelection = std::function<void(const std::string&)>;

	void LoadItemList(const std::string& inEquippedId, TokenList inOwned, TokenList inNotOwned,
	                  OnSelection inOnSelection);
	void UpdateEquippedItem(const std::string& inItemId);
	void UseSelectedLoadoutItem();

	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadLoadoutsGridManagerIenumerator(std::string inEquippedId);
	void Fill(const std::string& inEquippedId);
	void OnItemSelected(const std::string& inItemId);

	engine::Ref<engine::GridLayout> GridGroup;
	TokenList _itemsListInInventory;
	TokenList _itemsListNonInventory;
	OnSelection _onSelection;
};

// Customization choices for one slot of a build: skins, poses or masks.
class UiLoadoutCustomGrid final : public LoadoutGridBase
{
public:
	using OnSkinSelect = std::function<void(const TokenDataPtr&)>;

	const TokenList& ItemsList() const { return _itemsList; }

	void LoadItemList(const std::string& inEquippedId, TokenList inItems, OnSkinSelect inOnSkinSelect = {});
	void UpdateEquippedItem(const std::string& inItemId);
	// Returns nullptr and logs a warning if no entry has the ID.
	TokenDataPtr GetTokenFromId(const std::string& inId) const;
	void UseSelectedSkin();
	void Close();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadLoadoutsGridManagerIenumerator(std::string inEquippedId);
	void Fill(const std::string& inEquippedId);
	void OnItemSelected(const std::string& inId);

	engine::Ref<UiGridLoadoutItemSelection> ItemSelection;
	TokenList _itemsList;
	OnSkinSelect _onSkinSelect;
};
