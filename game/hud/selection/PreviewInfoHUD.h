#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

// The three-dimensional picture of a build on a panel or card: what it shows, how it stands, and the task that puts it
// together. All of them share the one loader of menu models, so they take turns; the player's own one is first.
class PreviewInfoHUD
{
public:
	using ItemType = SpriteLoader::ItemType;
	using BuildItems = std::array<std::string, ClassBuild::SLOT_COUNT>;
	using Poses = std::shared_ptr<std::vector<int>>;

	static constexpr std::array<ItemType, ClassBuild::SLOT_COUNT> m_ItemTypes{
	    ItemType::Character,       ItemType::Mask,   ItemType::Throwable, ItemType::Armor, ItemType::PrimaryWeapon,
	    ItemType::SecondaryWeapon, ItemType::Ability};

	explicit PreviewInfoHUD(bool inIsPlayer) : IsPlayer(inIsPlayer) {}

	bool IsPlayer;      // of the local player's own panel
	int PoseIndex = -1; // none chosen yet; it stays for all later characters
	engine::Ref<engine::SceneObject> Character;
	PlayerDefs::PlayerCharacter CharacterType{}; // asked for last
	int TaskID = 0;                              // older loads give up

	// All poses are free again.
	static void InitIndices();

	// Loads the build's character with its mask, armour and large weapon below the root. The caller has raised the
	// preview's `TaskID` and passes it.
	static engine::Task LoadCharacter(ClassBuild inBuild, engine::Ref<engine::SceneObject> inRoot,
	                                  std::shared_ptr<PreviewInfoHUD> ioPreview, bool inDestroyPreviousCharacter,
	                                  SpriteLoader::SideFilter inSideFilter, int inTaskID);
	// Takes one of the free poses, so that no two of them stand alike.
	static engine::Task SetPose(engine::Ref<engine::SceneObject> inModel, Poses ioPoses,
	                            std::shared_ptr<PreviewInfoHUD> ioPreview);

	// The names of what is loaded, by the places of a build; empty for what a preview does not show.
	static BuildItems GetClientBuild(const ClassBuild& inBuild);
	// On the layer that the screens' cameras see.
	static void ShowLoaded();

private:
	static inline Poses m_PoseIndices = std::make_shared<std::vector<int>>(std::vector{2, 3, 4, 5});

	bool m_IsFirstLoad = true;
};
