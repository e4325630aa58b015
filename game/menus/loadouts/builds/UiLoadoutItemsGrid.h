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

// What both grids of the loadouts have in common. A tap beside the cells lets go of the selected one.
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
	// Lets the list scroll when it doesn't fit, and shows its beginning.
	engine::Task SetScroll();
	static void DescribeBase(engine::TypeDescription& outType);

	engine::Ref<engine::SceneObject> Container;
	engine::Template TemplateItemBig;
	engine::Ref<engine::ScrollView> Scroll;
	std::vector<engine::Ref<UiLoadoutGridItemNew>> _selectableItems; // those that can be equipped
	std::string _equippedItem;                                       // for which the grid was filled
};

// What a build could have in one place: the player's own things first, then those that he could win.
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

// What a thing of the build can look like: skins, poses or masks.
class UiLoadoutCustomGrid final : public LoadoutGridBase
{
public:
	using OnSkinSelect = std::function<void(const TokenDataPtr&)>;

	const TokenList& ItemsList() const { return _itemsList; }

	void LoadItemList(const std::string& inEquippedId, TokenList inItems, OnSkinSelect inOnSkinSelect = {});
	void UpdateEquippedItem(const std::string& inItemId);
	// None, and a warning, for an id that no entry has.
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
