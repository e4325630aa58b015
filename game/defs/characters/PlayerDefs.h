#pragma once

#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <string>
#include <vector>

// The catalogue of the characters.
namespace PlayerDefs
{

inline constexpr float HEAD_DAMAGE_MULTIPLIER = 1.0f; // changes nothing: `HeadshotMult` of a weapon does
// A character's models are named by one of these and the id's name.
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

// In the current language; the id's own name when it has no text.
std::string GetName(PlayerCharacter inCharacter);
// False, `Error` and `Error` for whoever is not in the list.
bool GetIsMaleForCharacter(PlayerCharacter inCharacter);
WeaponDefs::WeaponID GetWeaponForCharacter(PlayerCharacter inCharacter);
MaskDefs::MaskID GetMaskForCharacter(PlayerCharacter inCharacter);

} // namespace PlayerDefs
