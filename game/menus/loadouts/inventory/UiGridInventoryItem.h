#pragma once

#include "game/menus/loadouts/ItemCell.h"

// A cell of the inventory: an item with its level and the cards for the next one. An item that the player has won since
// they last saw it as missing has a "new" badge until they tap it.
class UiGridInventoryItem final : public ItemCell
{
public:
	void SetItem(const TokenDataPtr& inToken);
	void IsClicked();

	// Gives the item the "new" badge once the player owns it.
	static void MarkAsMissing(const std::string& inItemId);

	static void Describe(engine::TypeDescription& outType);

private:
	void FillInventoryData(const TokenData& inToken);

	engine::Ref<engine::SceneObject> Upgrade;
	engine::Ref<engine::Label> CardsNumber;
	engine::Ref<engine::Image> CardsNumberFill;
	engine::Ref<engine::Image> CardsNumberFull;
	engine::Ref<engine::SceneObject> Upgradable;
	engine::Ref<engine::SceneObject> NewItem;
};
