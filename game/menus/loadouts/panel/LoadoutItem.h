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

// One of the seven things of a build on the older loadout screen. A click lets the player choose another one.
class LoadoutItem final : public engine::Component
{
public:
	// The player has chosen another item here.
	engine::Event<> OnItemChanged;

	// The name of its id.
	const std::string& ActualItem() const { return m_ActualItem; }
	SpriteLoader::SideFilter SideFilter() const { return m_SideFilter; }
	void SetSideFilter(SpriteLoader::SideFilter inSideFilter) { m_SideFilter = inSideFilter; }

	// Its picture and its name. False when nobody is called like the character.
	bool ShowItem(const std::string& inItem, const std::string& inCharacter);
	// Its model, too, and until that has come.
	engine::Task SetItem(std::string inItem, bool inIsFirstLoad, std::string inCharacter);
	// Whose body the models have to fit. False when nobody is called so.
	bool SetCharacter(const std::string& inCharacter);
	void SetName(const std::string& inItem);
	// The item's name as players read it, whatever its type.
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
	engine::Ref<engine::SceneObject> m_LoadingSceneObject; // turns while the model is awaited
	PlayerDefs::PlayerCharacter m_PlayerCharacter{};
	std::string m_ActualItem;
	SpriteLoader::SideFilter m_SideFilter = SpriteLoader::SideFilter::NotSpecified;
	SpriteLoader::RequestHolder m_RequestHolder;
};

} // namespace Ui::Loadout

// Opens the same dialog to look through everything that there is.
class InventoryButton final : public engine::Component
{
public:
	void OnButtonClicked();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task HandleSelection();
};
