#pragma once

#include "game/menus/loadouts/ItemCell.h"

#include <functional>

// A cell of the loadouts' grids: an item, a skin or a pose. A tap selects it, the next one lets go of it.
class UiLoadoutGridItemNew final : public ItemCell
{
public:
	using OnClick = std::function<void(const std::string&)>;

	// The id is that of a skin with its number, of a pose just that.
	::Category Category{}; // of the item
	bool IsEquipped = false;

	bool IsDisabled() const { return IsNotOwned; }

	void SetItem(const TokenDataPtr& inToken, bool inIsEquipped, OnClick inOnClick);
	void SetSkin(const TokenDataPtr& inToken, bool inIsEquipped, OnClick inOnClick);
	void SetPose(const TokenDataPtr& inToken, bool inIsEquipped, OnClick inOnClick);
	void SetEquiped(bool inIsEquipped);
	void FillInventoryData(const TokenData& inToken);
	void IsClicked();

	static void Describe(engine::TypeDescription& outType);

private:
	// What the three kinds of cells have in common. The scale is that of the picture.
	void Begin(const TokenData& inToken, const std::string& inId, const std::string& inName, OnClick inOnClick,
	           bool inIsBig, float inScale);
	void ShowPlain(const TokenData& inToken, bool inIsEquipped);

	engine::Ref<engine::SceneObject> EquippedText;
	engine::Ref<engine::SceneObject> EquippedBorder;
	OnClick _onClick;
};
