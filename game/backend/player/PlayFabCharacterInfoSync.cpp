/*
 * Turns the title data's list of character preferences into the game's own tables. The value under
 * one key goes to ReadCharacters, which builds an item from each object in the list, registers its
 * weapon and its ability under the character, and then keeps the item in the shared
 * PlayFabCharacterInfo. Texts become enum values through three constant tables, and a text that is
 * in none of them gives a default value instead of an error.
 */
#include "game/backend/player/PlayFabCharacterInfoSync.h"

#include "engine/core/Log.h"
#include "game/backend/title/TitleDataTask.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <algorithm>

using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponClass;

namespace
{

// One row of a lookup table. Name has to be lower case and without surrounding blanks, because
// FindValue normalises only the text that it looks for.
template <class Value>
struct NamedValue
{
	std::string_view Name;
	Value Meaning;
};

// Two names may share a character: "penrose" and "ashcombe" both give Penrose, so entries under
// these names compete for the same place in the tables.
constexpr NamedValue<PlayerCharacter> CHARACTERS[] = {
    {"marlow", PlayerCharacter::Marlow},       {"rigby", PlayerCharacter::Rigby},
    {"kessel", PlayerCharacter::Kessel},       {"penrose", PlayerCharacter::Penrose},
    {"ashcombe", PlayerCharacter::Penrose}, // alias
    {"noravance", PlayerCharacter::NoraVance}, {"owentrask", PlayerCharacter::OwenTrask},
    {"luciamarr", PlayerCharacter::LuciaMarr}, {"victorhale", PlayerCharacter::VictorHale},
};
constexpr NamedValue<PassiveAbilityType> ABILITIES[] = {
    {"revivetime", PassiveAbilityType::ReviveTime},
    {"reloadspeed", PassiveAbilityType::ReloadSpeed},
    {"startdrill", PassiveAbilityType::StartDrill},
    {"runspeed", PassiveAbilityType::RunSpeed},
    {"headshotdamage", PassiveAbilityType::HeadshotDamage},
    {"armour", PassiveAbilityType::Armour},
    {"jamdrill", PassiveAbilityType::JamDrill},
};
constexpr NamedValue<WeaponClass> WEAPON_CLASSES[] = {
    {"rifle", WeaponClass::Rifle}, {"shotgun", WeaponClass::Shotgun}, {"sniperrifle", WeaponClass::SniperRifle}};

// The array's size is deduced, so a new row needs no change here. The first matching row counts: "
// Rigby " is trimmed and lowered to "rigby" and gives PlayerCharacter::Rigby.
template <class Value, std::size_t Count>
Value FindValue(const NamedValue<Value> (&inTable)[Count], const std::string& inText, Value inDefault)
{
	const std::string name = DataParsing::ToLower(DataParsing::Trim(inText));
	const auto found = std::find_if(std::begin(inTable), std::end(inTable),
	                                [&name](const NamedValue<Value>& inEntry) { return inEntry.Name == name; });
	return found != std::end(inTable) ? found->Meaning : inDefault;
}

// The three names have to be in the record, while the two numbers have defaults.
PlayFabCharacterInfoItem ReadCharacter(const Json& inRecord)
{
	constexpr float PER_CENT = 100.0f;
	PlayFabCharacterInfoItem item;
	item.m_Name = TitleDataRecord::Require<std::string>(inRecord, "Name");
	item.m_PreferredWeapon = TitleDataRecord::Require<std::string>(inRecord, "PreferredWeapon");
	item.m_PreferredAbility = TitleDataRecord::Require<std::string>(inRecord, "PreferredAbility");
	// The title data holds per cent, the game a fraction: 25 becomes 0.25, and a missing value
	// becomes 100 / 100 = 1.
	item.m_PreferredAbilityValue = TitleDataRecord::NumberOr(inRecord, "PreferredAbilityValue", PER_CENT) / PER_CENT;
	// Already a factor, so it is not divided. A missing one becomes 1, which changes no damage.
	item.m_PreferredWeaponDamageMultiplier = TitleDataRecord::NumberOr(inRecord, "DamageMultiplier", 1.0f);
	return item;
}

// A value that is not a list changes nothing, and elements that are not objects are skipped.
void ReadCharacters(const Json& inValue)
{
	const auto* records = inValue.As<Json::List>();
	if (records == nullptr)
	{
		return;
	}
	auto& characters = PlayFabCharacterInfo::Instance().m_Characters;
	for (const Json& record : *records)
	{
		if (record.As<Json::Object>() != nullptr)
		{
			const PlayFabCharacterInfoItem item = ReadCharacter(record);
			PlayFabCharacterInfoSync::AssignPreferredWeaponInfo(item);
			PlayFabCharacterInfoSync::AssignPreferredPassiveAbilityInfo(item);
			characters.push_back(item);
		}
	}
	engine::Log::Information("Loaded preferred data:");
	for (const PlayFabCharacterInfoItem& item : characters)
	{
		// The ability's value appears here as the fraction, not as the per cent of the title data.
		engine::Log::Information(
		    item.m_Name + ":  PreferredWeapon: " + item.m_PreferredWeapon +
		    " PreferredWeaponDamageMultiplier: " + DataParsing::FloatToText(item.m_PreferredWeaponDamageMultiplier) +
		    " PreferredAbilityValue: " + DataParsing::FloatToText(item.m_PreferredAbilityValue) +
		    " PreferredAbility: " + item.m_PreferredAbility);
	}
}

} // namespace

PlayFabCharacterInfo& PlayFabCharacterInfo::Instance()
{
	static PlayFabCharacterInfo instance;
	return instance;
}

// The pointer leads into m_Characters, so it must not be kept across a load: adding a character
// may move the items.
const PlayFabCharacterInfoItem* PlayFabCharacterInfo::GetInfoByCharacterName(const std::string& inName) const
{
	const auto found =
	    std::find_if(m_Characters.begin(), m_Characters.end(),
	                 [&inName](const PlayFabCharacterInfoItem& inItem) { return inItem.m_Name == inName; });
	return found != m_Characters.end() ? &*found : nullptr;
}

void PlayFabCharacterInfoSync::AssignPreferredWeaponInfo(const PlayFabCharacterInfoItem& inItem)
{
	auto info = std::make_shared<WeaponDefs::PreferredWeaponInfo>();
	info->m_WeaponClass = GetPreferredWeapon(inItem);
	info->m_WeaponDamageMultiplier = inItem.m_PreferredWeaponDamageMultiplier;
	WeaponDefs::AddPreferredWeaponInfo(GetPlayerCharacter(inItem), std::move(info));
}

// Takes the value as it is. An item that does not come from ReadCharacter must already hold a
// fraction.
void PlayFabCharacterInfoSync::AssignPreferredPassiveAbilityInfo(const PlayFabCharacterInfoItem& inItem)
{
	auto info = std::make_shared<AbilityDefs::PassiveAbilityInfo>();
	info->m_Type = GetPreferredPassiveAbility(inItem);
	info->m_Value = inItem.m_PreferredAbilityValue;
	AbilityDefs::AddPassiveAbilityInfo(GetPlayerCharacter(inItem), std::move(info));
}

PlayerCharacter PlayFabCharacterInfoSync::GetPlayerCharacter(const PlayFabCharacterInfoItem& inItem)
{
	return FindValue(CHARACTERS, inItem.m_Name, PlayerCharacter::Unknown);
}

WeaponClass PlayFabCharacterInfoSync::GetPreferredWeapon(const PlayFabCharacterInfoItem& inItem)
{
	return FindValue(WEAPON_CLASSES, inItem.m_PreferredWeapon, WeaponClass::Unknown);
}

PassiveAbilityType PlayFabCharacterInfoSync::GetPreferredPassiveAbility(const PlayFabCharacterInfoItem& inItem)
{
	return FindValue(ABILITIES, inItem.m_PreferredAbility, PassiveAbilityType::None);
}

// Not a coroutine: the tables are emptied at the call, and stay so until the data arrives. Without
// this, the entries of an earlier load would win over the new ones.
engine::Task PlayFabCharacterInfoSync::SyncCharacterInfo()
{
	WeaponDefs::ClearPreferredWeapons();
	AbilityDefs::ClearPassiveAbilities();
	return ReadTitleDataKey(
	    GlobalStrings::PreferredCharWeaponsAndPassiveAbilities, ReadCharacters,
	    [](bool inIsLoaded) { PlayFabCharacterInfo::Instance().m_SuccessfullyLoaded = inIsLoaded; });
}
