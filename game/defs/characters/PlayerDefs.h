#pragma once

#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <string>
#include <vector>

// The catalogue of the characters.
namespace PlayerDefs
{

inline constexpr float HEAD_DAMAGE_MULTIPLIER = 1.0f; // unused; see `HeadshotMult` of the weapons
// Prefixes of a character's model names. The name of its ID follows.
inline constexpr const char* FPV_CHARACTER_PREFIX = "FPV_Character_"; // no model: see `HandsDefs`
inline constexpr const char* T3PV_CHARACTER_PREFIX = "3PV_Character_";
inline constexpr const char* MENU_CHARACTER_PREFIX = "Menu_";
inline constexpr const char* MAN_PREFIX = "Man_";
inline constexpr const char* WOMAN_PREFIX = "Woman_";

const std::vector<std::string>& BotNameList();
// What players can choose.
const std::vector<PlayerCharacter>& CharacterList();
const std::vector<PlayerCharacter>& CharacterListHeisters();
const std::vector<PlayerCharacter>& CharacterListCops();

// Returns the name in the current language, or the name of the ID if there is no text.
std::string GetName(PlayerCharacter inCharacter);
// For characters that players can't choose, these return false, `Error` and `Error`.
bool GetIsMaleForCharacter(PlayerCharacter inCharacter);
WeaponDefs::WeaponID GetWeaponForCharacter(PlayerCharacter inCharacter);
MaskDefs::MaskID GetMaskForCharacter(PlayerCharacter inCharacter);

} // namespace PlayerDefs
