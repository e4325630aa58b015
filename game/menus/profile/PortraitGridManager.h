#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "engine/ui/Pointer.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/menus/loadouts/GridSelectionOverlay.h"

#include <vector>

// A portrait that the player can choose.
class UiGridPortraitItem final : public engine::Component
{
public:
	void SetItem(bool inIsEquipped, int inSpriteIndex, bool inIsDisabled);
	void SetEquipped(bool inIsEquipped);
	void ShowBorder(bool) {}
	void IsClicked();
	int SpriteIndex() const { return m_SpriteIndex; }
	bool IsDisabled() const { return m_IsDisabled; }

	// Loads the image directly, without SpriteLoader's queue.
	static engine::Task LoadItemInternal(engine::Ref<engine::Image> outImage, int inSpriteIndex);

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> m_Icon;
	engine::Ref<engine::SceneObject> m_EquippedBorder;
	engine::Ref<engine::SceneObject> m_Lock;
	bool m_IsDisabled = false;
	int m_SpriteIndex = 0;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// Overlay on the selected portrait, with a button to use it.
class UiGridPortraitItemMenu final : public GridSelectionOverlay
{
public:
	static UiGridPortraitItem* SelectedItem() { return _selectedItem.Get(); }
	static void SetSelectedItem(UiGridPortraitItem* inItem);
	void CancelPressed() { SetSelectedItem(nullptr); }

	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> MenuFull;

	static inline engine::Ref<UiGridPortraitItem> _selectedItem;
};

// Portrait page of the profile. The chosen portrait is saved, and all players see it.
class PortraitGridManager final : public engine::Component, public engine::ClickTarget
{
public:
	void Fill();
	void SetData() { Fill(); }
	// inEnd itself is not added.
	void PortraitsAddRange(int inStart, int inEnd);
	void UseSelectedPortraitItem();
	void TouchVoid() { UiGridPortraitItemMenu::SetSelectedItem(nullptr); }
	void ScrollAreaClicked(const engine::PointerEvent&) { TouchVoid(); }
	void ClearGrid();

	void HandleEnabled() override { Fill(); }
	void HandleDisabled() override { ClearGrid(); }
	// Clicks outside the portraits.
	void HandlePointerClick(const engine::PointerEvent& inEvent) override { ScrollAreaClicked(inEvent); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_ScrollContentTrans;
	engine::Template m_UiGridPortraitItem;
	std::vector<engine::Ref<UiGridPortraitItem>> m_UiGridPortraitItems;
};
