#pragma once

#include "engine/core/Task.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

// State of the 3D preview of a build on a panel or card: the character, its pose and the latest loading task. All
// previews share one loader of menu models, so they are loaded one after the other, the local player's own one first.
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

	bool IsPlayer;      // on the local player's own card or panel
	int PoseIndex = -1; // -1: not chosen yet; kept for later characters
	engine::Ref<engine::SceneObject> Character;
	PlayerDefs::PlayerCharacter CharacterType{}; // last requested character
	int TaskID = 0;                              // latest loading task; older ones end

	// Makes all poses available again.
	static void InitIndices();

	// Loads the build's character with its mask, armour and primary weapon below inRoot. The caller must increase the
	// preview's `TaskID` first, and pass it.
	static engine::Task LoadCharacter(ClassBuild inBuild, engine::Ref<engine::SceneObject> inRoot,
	                                  std::shared_ptr<PreviewInfoHUD> ioPreview, bool inDestroyPreviousCharacter,
	                                  SpriteLoader::SideFilter inSideFilter, int inTaskID);
	// Takes one of the free poses, so that each character has a different one.
	static engine::Task SetPose(engine::Ref<engine::SceneObject> inModel, Poses ioPoses,
	                            std::shared_ptr<PreviewInfoHUD> ioPreview);

	// Returns the names of the build's items by slot. The throwable and the ability are empty, because previews don't
	// show them.
	static BuildItems GetClientBuild(const ClassBuild& inBuild);
	// Puts the loaded objects on the layer that the cameras of these screens render.
	static void ShowLoaded();

private:
	static inline Poses m_PoseIndices = std::make_shared<std::vector<int>>(std::vector{2, 3, 4, 5});

	bool m_IsFirstLoad = true;
};
