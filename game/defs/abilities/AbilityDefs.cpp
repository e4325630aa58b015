/*
 * Holds the lists of active abilities for each side and a table of passive abilities by character.
 * The table is filled with its standard rows on first use; after that, adding and clearing change
 * it for the whole program. Reading a bonus goes through GetPassiveAbilityInfo and then checks the
 * type.
 */
#include "game/defs/abilities/AbilityDefs.h"

#include "engine/core/EnumNames.h"
#include "game/defs/weapons/WeaponID.h"

#include <cmath>
#include <map>

namespace AbilityDefs
{

namespace
{

using PassiveAbilities = std::map<PlayerDefs::PlayerCharacter, std::shared_ptr<PassiveAbilityInfo>>;

PassiveAbilities& PassiveAbilityTable()
{
	// The initializer runs once, so the standard rows do not come back after
	// ClearPassiveAbilities.
	static PassiveAbilities table = [] {
		using PlayerDefs::PlayerCharacter;
		constexpr std::pair<PlayerCharacter, PassiveAbilityInfo> ROWS[] = {
		    {PlayerCharacter::Marlow, {PassiveAbilityType::ReviveTime, 10.0f}},
		    {PlayerCharacter::Rigby, {PassiveAbilityType::ReloadSpeed, 40.0f}},
		    {PlayerCharacter::Kessel, {PassiveAbilityType::StartDrill, 20.0f}},
		    {PlayerCharacter::Penrose, {PassiveAbilityType::RunSpeed, 20.0f}},
		    {PlayerCharacter::NoraVance, {PassiveAbilityType::HeadshotDamage, 10.0f}},
		    {PlayerCharacter::OwenTrask, {PassiveAbilityType::Armour, 10.0f}},
		    {PlayerCharacter::LuciaMarr, {PassiveAbilityType::ReviveTime, 10.0f}},
		    {PlayerCharacter::VictorHale, {PassiveAbilityType::JamDrill, 20.0f}},
		};
		PassiveAbilities abilities;
		for (const auto& [character, info] : ROWS)
		{
			// Each character gets an object of its own, even where the values are equal, as with
			// Marlow and LuciaMarr. Callers share it with the table, so a change through their
			// pointer alters the table too.
			abilities[character] = std::make_shared<PassiveAbilityInfo>(info);
		}
		return abilities;
	}();
	return table;
}

} // namespace

std::string GetIconName(WeaponDefs::WeaponID inWeapon)
{
	return std::string(inWeapon == WeaponDefs::WeaponID::Tripmine ? engine::EnumName(AbilityType::TripMine)
	                                                              : engine::EnumName(inWeapon));
}

const std::vector<AbilityType>& AbilityList()
{
	// Gravebreaker is in this list but in neither side's. The sides differ in their first entry,
	// HealSelf or Bulldozer, and share the other four.
	static const std::vector<AbilityType> list = {
	    AbilityType::HealSelf, AbilityType::Bulldozer, AbilityType::Gravebreaker, AbilityType::SentryGun,
	    AbilityType::TripMine, AbilityType::AmmoDrop,  AbilityType::Jammer};
	return list;
}

const std::vector<AbilityType>& AbilityListHeisters()
{
	static const std::vector<AbilityType> list = {AbilityType::HealSelf, AbilityType::SentryGun, AbilityType::TripMine,
	                                              AbilityType::AmmoDrop, AbilityType::Jammer};
	return list;
}

const std::vector<AbilityType>& AbilityListCops()
{
	static const std::vector<AbilityType> list = {AbilityType::Bulldozer, AbilityType::SentryGun, AbilityType::TripMine,
	                                              AbilityType::AmmoDrop, AbilityType::Jammer};
	return list;
}

void AddPassiveAbilityInfo(PlayerDefs::PlayerCharacter inCharacter, std::shared_ptr<PassiveAbilityInfo> inInfo)
{
	// emplace keeps an existing entry, so replacing a character's ability requires clearing the
	// table first.
	PassiveAbilityTable().emplace(inCharacter, std::move(inInfo));
}

void ClearPassiveAbilities()
{
	// Infos that callers still hold survive this, because ownership is shared.
	PassiveAbilityTable().clear();
}

std::shared_ptr<PassiveAbilityInfo> GetPassiveAbilityInfo(PlayerDefs::PlayerCharacter inCharacter)
{
	const PassiveAbilities& table = PassiveAbilityTable();
	const auto found = table.find(inCharacter);
	return found != table.end() ? found->second : nullptr;
}

int GetPassiveAbilityValue(PlayerDefs::PlayerCharacter inCharacter, PassiveAbilityType inType)
{
	const std::shared_ptr<PassiveAbilityInfo> info = GetPassiveAbilityInfo(inCharacter);
	// Marlow gives 10 for ReviveTime and 0 for ReloadSpeed. With the default rounding mode 12.5
	// becomes 12 and 13.5 becomes 14. The null check also covers an entry that was added with a
	// null pointer.
	return info != nullptr && info->m_Type == inType ? static_cast<int>(std::nearbyint(info->m_Value)) : 0;
}

} // namespace AbilityDefs
