#pragma once

#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <memory>
#include <string>
#include <vector>

// Which active abilities a build may take, and each character's passive ability.
namespace AbilityDefs
{

// Returns the icon name of a weapon. Trip mines use the icon of their ability, whose name is spelled differently.
std::string GetIconName(WeaponDefs::WeaponID inWeapon);

struct PassiveAbilityInfo
{
	PassiveAbilityType m_Type = PassiveAbilityType::ReviveTime;
	float m_Value = 0.0f; // per cent
};

const std::vector<AbilityType>& AbilityList();
const std::vector<AbilityType>& AbilityListHeisters();
const std::vector<AbilityType>& AbilityListCops();

// Does nothing if the character has one already.
void AddPassiveAbilityInfo(PlayerDefs::PlayerCharacter inCharacter, std::shared_ptr<PassiveAbilityInfo> inInfo);
void ClearPassiveAbilities();
// Returns nullptr for a character without one.
std::shared_ptr<PassiveAbilityInfo> GetPassiveAbilityInfo(PlayerDefs::PlayerCharacter inCharacter);
// Rounded, halves to the even number; 0 unless it is the character's own passive ability.
int GetPassiveAbilityValue(PlayerDefs::PlayerCharacter inCharacter, PassiveAbilityType inType);

} // namespace AbilityDefs
