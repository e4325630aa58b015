#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <string>

namespace engine
{
class Button;
class Label;
class RawImage;
} // namespace engine

namespace Ui::Loadout
{

// A slot of the older loadout screen, one of seven in a build. A click opens the dialog to choose another item.
class LoadoutItem final : public engine::Component
{
public:
	// Raised when the player has chosen another item.
	engine::Event<> OnItemChanged;

	// The name of the item's ID, such as "M16".
	const std::string& ActualItem() const { return m_ActualItem; }
	SpriteLoader::SideFilter SideFilter() const { return m_SideFilter; }
	void SetSideFilter(SpriteLoader::SideFilter inSideFilter) { m_SideFilter = inSideFilter; }

	// Shows the item's image and name. Returns false if there is no such character.
	bool ShowItem(const std::string& inItem, const std::string& inCharacter);
	// Also loads the item's 3D model and waits for it.
	engine::Task SetItem(std::string inItem, bool inIsFirstLoad, std::string inCharacter);
	// Sets the character that wears the models. Returns false if there is no such character.
	bool SetCharacter(const std::string& inCharacter);
	void SetName(const std::string& inItem);
	// Shows the display name of an item of any type.
	void SetNameForAll(const std::string& inItem);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	static void Describe(engine::TypeDescription& outType);

private:
	void OnButtonClicked();
	engine::Task HandleSelection();
	engine::Task LoadModel(bool inIsFirstLoad);

	engine::Ref<engine::RawImage> m_Image;
	engine::Ref<engine::Label> m_NameText;
	SpriteLoader::ItemType m_Type{};

	engine::Ref<engine::Button> m_Button;
	engine::Ref<engine::SceneObject> m_LoadingSceneObject; // loading spinner
	PlayerDefs::PlayerCharacter m_PlayerCharacter{};
	std::string m_ActualItem;
	SpriteLoader::SideFilter m_SideFilter = SpriteLoader::SideFilter::NotSpecified;
	SpriteLoader::RequestHolder m_RequestHolder;
};

} // namespace Ui::Loadout

// Opens the same dialog to browse all items.
class InventoryButton final : public engine::Component
{
public:
	void OnButtonClicked();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task HandleSelection();
};
