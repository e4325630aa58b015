#pragma once

#include <string>

// What a character is good at: names, texts and the places of pictures. They throw for a character that the backend
// does not know.
namespace NewMenus::Utils
{

std::string StrCharAbilityName(const std::string& inCharacterId);
std::string StrCharAbilityDesc(const std::string& inCharacterId);
std::string StrPrefWeaponDesc(const std::string& inCharacterId);
std::string StrPrefWeaponIconLocation(const std::string& inCharacterId);
std::string StrSkillIconLocation(const std::string& inCharacterId);

} // namespace NewMenus::Utils
