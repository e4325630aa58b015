#pragma once

#include "game/menus/loadouts/ItemCell.h"

#include <functional>

// A cell of the loadout grids: an item, a skin or a pose. A tap selects it, the next one deselects it.
class UiLoadoutGridItemNew final : public ItemCell
{
public:
	using OnClick = std::function<void(const std::string&)>;

	// Format of ItemId: a skin has its item's ID followed by the skin's number, a pose its number, anything else the
	// item's ID.
	::Category Category{};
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
	// Common setup of the three kinds of cells. inScale is the scale of the image.
	void Begin(const TokenData& inToken, const std::string& inId, const std::string& inName, OnClick inOnClick,
	           bool inIsBig, float inScale);
	void ShowPlain(const TokenData& inToken, bool inIsEquipped);

	engine::Ref<engine::SceneObject> EquippedText;
	engine::Ref<engine::SceneObject> EquippedBorder;
	OnClick _onClick;
};
