#pragma once

#include <string>

// Names, texts and image paths for a character's ability and preferred weapon. Throw std::out_of_range for an unknown
// character.
namespace NewMenus::Utils
{

std::string StrCharAbilityName(const std::string& inCharacterId);
std::string StrCharAbilityDesc(const std::string& inCharacterId);
std::string StrPrefWeaponDesc(const std::string& inCharacterId);
std::string StrPrefWeaponIconLocation(const std::string& inCharacterId);
std::string StrSkillIconLocation(const std::string& inCharacterId);

} // namespace NewMenus::Utils
