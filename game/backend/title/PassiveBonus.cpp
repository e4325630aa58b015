/*
 * Combines item descriptions, levels and rarities into the numbers that apply to one character:
 * the bonus fraction, the worn armour and the reload time. `PassiveBonus` is the base of the other
 * two, which add it to the armour or take it off the seconds.
 */
#include "game/backend/title/PassiveBonus.h"

#include "engine/core/EnumNames.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponItemDescription.h"

#include <cmath>

float PassiveBonus(PlayerDefs::PlayerCharacter inCharacter, int inLevel, PassiveAbilityType inType)
{
	const auto value = static_cast<float>(AbilityDefs::GetPassiveAbilityValue(inCharacter, inType));
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inCharacter)));
	// The level table works in percent: 10 becomes 0.1.
	return LevelStats::GetAbilPref(inLevel, value, rarity) * 0.01f;
}

float WornArmour(PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel, ArmorDefs::ArmorID inArmor,
                 int inArmorLevel)
{
	// The description is used without a check, so inArmor must be an armour that the factory
	// knows. The armour's own level scales its points, the character's level only the bonus.
	const auto armor = ItemFactory::Armors::GetArmorDescription(inArmor);
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inArmor)));
	const float worn = LevelStats::GetArmour(inArmorLevel, static_cast<int>(armor->m_ArmorMax), rarity) *
	                   (1.0f + PassiveBonus(inCharacter, inCharacterLevel, PassiveAbilityType::Armour));
	// Rounded to one decimal: 50 points with a bonus of 0.125 give 56.25, which becomes 56.3.
	return std::round(worn * 10.0f) / 10.0f;
}

float ReloadSeconds(PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel, WeaponDefs::WeaponID inWeapon)
{
	const auto& descriptions = ItemFactory::Weapons::GetWeaponItemDescriptions();
	const auto found = descriptions.find(inWeapon);
	// An unknown weapon counts as 0 seconds. Such a value is a marker, not a duration, so it is
	// returned without the bonus. Otherwise 2 seconds with a bonus of 0.25 become 1.5.
	const float seconds = found != descriptions.end() ? found->second->m_ReloadTime : 0.0f;
	return seconds > 0.0f
	           ? seconds * (1.0f - PassiveBonus(inCharacter, inCharacterLevel, PassiveAbilityType::ReloadSpeed))
	           : seconds;
}
