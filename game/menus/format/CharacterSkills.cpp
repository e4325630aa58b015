#include "game/menus/format/CharacterSkills.h"

#include "engine/core/EnumNames.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"

#include <stdexcept>

namespace NewMenus::Utils
{

namespace
{

const PreferredChar& CharacterOf(const std::string& inCharacterId)
{
	const PreferredChar* character = PfGameData::PreferedCharConfigs.Find(inCharacterId);
	if (character == nullptr)
	{
		throw std::out_of_range("There is no character '" + inCharacterId + "'");
	}
	return *character;
}

std::string PreferredWeaponOf(const std::string& inCharacterId)
{
	return std::string(engine::EnumName(CharacterOf(inCharacterId).PreferredWeapon));
}

} // namespace

std::string StrCharAbilityName(const std::string& inCharacterId)
{
	return GetText(GlobalStrings::StrSkill + CharacterOf(inCharacterId).PreferredAbility);
}

std::string StrCharAbilityDesc(const std::string& inCharacterId)
{
	return GetText(GlobalStrings::StrSkill + CharacterOf(inCharacterId).PreferredAbility + GlobalStrings::StrDesc);
}

std::string StrPrefWeaponDesc(const std::string& inCharacterId)
{
	return GetText(GlobalStrings::StrPrefWeapon + PreferredWeaponOf(inCharacterId));
}

std::string StrPrefWeaponIconLocation(const std::string& inCharacterId)
{
	return GlobalStrings::PrefWeaponLocation + PreferredWeaponOf(inCharacterId);
}

std::string StrSkillIconLocation(const std::string& inCharacterId)
{
	return GlobalStrings::SkillIconLocation + CharacterOf(inCharacterId).PreferredAbility;
}

} // namespace NewMenus::Utils
