#pragma once

#include "game/defs/AbilityType.h"
#include "game/defs/ArmorDefs.h"
#include "game/defs/MaskDefs.h"
#include "game/defs/PlayerCharacter.h"
#include "game/defs/WeaponDefs.h"

#include <array>

// What one character takes into the match.
struct ClassBuild
{
	// The places of both arrays.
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
	Slots SkinIDs{}; // the character's is its pose
};
