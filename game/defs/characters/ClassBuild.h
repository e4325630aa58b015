#pragma once

#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <array>
#include <string>

// Loadout of one character: what they take into the match.
struct ClassBuild
{
	// Indexes of `Levels` and `SkinIDs`.
	enum class LevelIndices
	{
		Character,
		Mask,
		Throwable,
		Armor,
		Primary,
		Secondary,
		Ability
	};
	static constexpr int SLOT_COUNT = 7;
	using Slots = std::array<int, SLOT_COUNT>;

	PlayerDefs::PlayerCharacter PlayerCharacter{};
	MaskDefs::MaskID MaskID{};
	WeaponDefs::WeaponID ThrowableID{};
	ArmorDefs::ArmorID ArmorID{};
	WeaponDefs::WeaponID PrimaryID{};
	WeaponDefs::WeaponID SecondaryID{};
	::AbilityType AbilityType{};
	bool IsLocked = false; // the player does not own all of it
	Slots Levels{};
	Slots SkinIDs{}; // the character's entry is its pose

	int CharacterLevel() const { return Level(LevelIndices::Character); }
	int ThrowableLevel() const { return Level(LevelIndices::Throwable); }
	int ArmorLevel() const { return Level(LevelIndices::Armor); }
	int PrimaryLevel() const { return Level(LevelIndices::Primary); }
	int SecondaryLevel() const { return Level(LevelIndices::Secondary); }
	int AbilityLevel() const { return Level(LevelIndices::Ability); }

	// For logs.
	std::string ToString() const;

	// --- Not called yet ---
	std::string LevelsToString() const; // "Character: 3, Mask: 1, ..."

private:
	int Level(LevelIndices inSlot) const { return Levels[static_cast<std::size_t>(inSlot)]; }
};
