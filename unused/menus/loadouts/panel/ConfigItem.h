/*
 * Declares the cell that LoadoutItemSelection instantiates, fills and listens to. The dialog
 * subscribes to the three events, then calls SetItem and SetEquipped; clicks later come back
 * through the events with the cell as argument. The scene objects are fields bound by name in
 * Describe, while the item's name and the two flags are set at run time.
 */
#pragma once

#include "engine/core/Event.h"
#include "unused/menus/loadouts/panel/LoadoutItemSelection.h"

namespace engine
{
class Image;
class Material;
class RawImage;
} // namespace engine

namespace Ui
{

// A cell of the item selection dialog. Empty until SetItem is called.
class ConfigItem final : public engine::Component
{
public:
	// The cell is passed along, so a single handler of the dialog serves all cells.
	engine::Event<ConfigItem&> OnItemClicked;
	engine::Event<ConfigItem&> OnInfoClicked;
	engine::Event<ConfigItem&> OnUseClicked;

	void SetItem(const LoadoutItemSelection::ItemInfo& inInfo, SpriteLoader::ItemType inType);
	// Whether the build has the item.
	void SetEquipped(bool inIsEquipped);
	// Shows the cell as selected, with the button to use its item.
	void SetChoosed(bool inIsChosen);
	// Flips the state that the last SetChoosed stored, so a second click on a selected cell
	// deselects it.
	void ToogleChoosed() { SetChoosed(!m_IsSelected); }
	void SetItemNameAlpha(bool inIsClear);

	const std::string& ItemName() const { return m_ItemName; }
	// False until SetItem has run, so an empty cell counts as locked.
	bool IsUnlocked() const { return m_IsUnlocked; }

	void HandleEnabled() override;
	void HandleDisabled() override;
	static void Describe(engine::TypeDescription& outType);

private:
	void SetSide(const LoadoutItemSelection::ItemInfo& inInfo);
	void SetLocked();

	std::shared_ptr<engine::Material> m_NegativeMaterial; // for images of locked items
	engine::Ref<engine::SceneObject> m_Root;
	engine::Ref<engine::SceneObject> m_EquippedBG;
	engine::Ref<engine::SceneObject> m_Equipped;
	engine::Ref<engine::SceneObject> m_EquippedTextTop;
	engine::Ref<engine::SceneObject> m_EquippedTextBottom;
	engine::Ref<engine::Image> m_NameBGImage;
	engine::Ref<engine::SceneObject> m_Item;
	engine::Ref<engine::SceneObject> m_ItemInfo;
	engine::Ref<engine::RawImage> m_ItemIcon;
	engine::Ref<engine::Label> m_ItemNameText;
	engine::Ref<engine::Label> m_ItemLevelText;
	engine::Ref<engine::Label> m_CadencyText;
	engine::Ref<engine::Label> m_MagazineText;
	engine::Ref<engine::SceneObject> m_CopIcon;
	engine::Ref<engine::SceneObject> m_HeisterIcon;
	engine::Ref<engine::SceneObject> m_Empty;
	engine::Ref<engine::SceneObject> m_Choosed;
	// SetChoosed gives these the opposite state of m_Choosed.
	std::vector<engine::Ref<engine::SceneObject>> m_HideWhenChoosed;
	engine::Ref<engine::Button> m_ItemButton;
	// Optional.
	engine::Ref<engine::Button> m_InfoButton;
	engine::Ref<engine::Button> m_UseButton;

	std::string m_ItemName;
	bool m_IsSelected = false;
	bool m_IsUnlocked = false;
	// Holds the request for the icon; HandleDisabled empties it.
	SpriteLoader::RequestHolder m_RequestHolder;
};

} // namespace Ui
