/*
 * Writes a loadout as text for logs: one method pairs items with their levels, the other lists the
 * levels by slot.
 */
#include "game/defs/characters/ClassBuild.h"

#include "engine/core/EnumNames.h"
#include "game/defs/weapons/WeaponID.h"

namespace
{

// A template because the items are of different enum types. ", Armor: ", FlakJacket and 2 give ",
// Armor: FlakJacket(2)".
template <class Id>
std::string Described(const char* inWhat, Id inItem, int inLevel)
{
	return inWhat + std::string(engine::EnumName(inItem)) + "(" + std::to_string(inLevel) + ")";
}

} // namespace

std::string ClassBuild::ToString() const
{
	return Described("ClassBuild PlayerCharacter: ", PlayerCharacter, CharacterLevel()) +
	       Described(", Throwable: ", ThrowableID, ThrowableLevel()) + Described(", Armor: ", ArmorID, ArmorLevel()) +
	       Described(", PrimaryWeapon: ", PrimaryID, PrimaryLevel()) +
	       Described(", SecondaryWeapon: ", SecondaryID, SecondaryLevel()) +
	       Described(", Ability: ", AbilityType, AbilityLevel());
}

std::string ClassBuild::LevelsToString() const
{
	std::string text;
	for (int slot = 0; slot < SLOT_COUNT; ++slot)
	{
		// Relies on the enum counting from 0 without gaps and on SLOT_COUNT matching it, so a new
		// slot must change both.
		const auto index = static_cast<LevelIndices>(slot);
		text += (slot > 0 ? ", " : "") + std::string(engine::EnumName(index)) + ": " + std::to_string(Level(index));
	}
	return text;
}
