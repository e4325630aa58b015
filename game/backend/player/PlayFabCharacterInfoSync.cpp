#include "game/backend/player/PlayFabCharacterInfoSync.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/title/TitleDataTask.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <algorithm>
#include <cmath>

using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponClass;

namespace
{

const engine::Registration<PlayFabCharacterInfoSyncComponent> CHARACTER_INFO_SYNC("PlayFabCharacterInfoSyncComponent");

template <class Value>
struct NamedValue
{
	std::string_view Name;
	Value Meaning;
};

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

template <class Value, std::size_t Count>
Value FindValue(const NamedValue<Value> (&inTable)[Count], const std::string& inText, Value inDefault)
{
	const std::string name = DataParsing::ToLower(DataParsing::Trim(inText));
	const auto found = std::find_if(std::begin(inTable), std::end(inTable),
	                                [&name](const NamedValue<Value>& inEntry) { return inEntry.Name == name; });
	return found != std::end(inTable) ? found->Meaning : inDefault;
}

// Returns the default if the value is missing or not a number.
float NumberOr(const Json& inRecord, const char* inName, float inDefault)
{
	const Json* value = inRecord.Find(inName);
	const std::optional<double> number = value != nullptr ? value->Number() : std::nullopt;
	return number ? static_cast<float>(*number) : inDefault;
}

template <class T>
T Require(const Json& inRecord, const char* inName)
{
	const Json* value = inRecord.Find(inName);
	T result{};
	JsonRecord::Read(value != nullptr ? *value : Json(), result);
	return result;
}

PlayFabCharacterInfoItem ReadCharacter(const Json& inRecord)
{
	constexpr float PER_CENT = 100.0f;
	PlayFabCharacterInfoItem item;
	item.m_Name = Require<std::string>(inRecord, "Name");
	item.m_PreferredWeapon = Require<std::string>(inRecord, "PreferredWeapon");
	item.m_PreferredAbility = Require<std::string>(inRecord, "PreferredAbility");
	item.m_PreferredAbilityValue = NumberOr(inRecord, "PreferredAbilityValue", PER_CENT) / PER_CENT;
	item.m_PreferredWeaponDamageMultiplier = NumberOr(inRecord, "DamageMultiplier", 1.0f);
	return item;
}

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
		engine::Log::Information(
		    item.m_Name + ":  PreferredWeapon: " + item.m_PreferredWeapon +
		    " PreferredWeaponDamageMultiplier: " + DataParsing::FloatToText(item.m_PreferredWeaponDamageMultiplier) +
		    " PreferredAbilityValue: " + DataParsing::FloatToText(item.m_PreferredAbilityValue) +
		    " PreferredAbility: " + item.m_PreferredAbility);
	}
}

void ReadBaseCharData(const Json& inValue)
{
	const auto* records = inValue.As<Json::List>();
	if (records == nullptr || records->empty() || records->front().As<Json::Object>() == nullptr)
	{
		throw JsonError("There is no record");
	}
	const Json& record = records->front();
	PlayFabBaseCharData& data = PlayFabBaseCharData::Instance();
	data.m_Level = Require<int>(record, "Level");
	data.m_Hp = static_cast<int>(std::nearbyint(NumberOr(record, "HP", 0.0f)));
	data.m_HpIncreasePerLevel = NumberOr(record, "HpIncreasePerLevel", 0.0f);
	data.m_PrefWeaponStatLevelUp = NumberOr(record, "PrefWeaponStatLevelUp", 0.0f);
	engine::Log::Information("Loaded base char data: Level: " + std::to_string(data.m_Level) +
	                         " HP: " + std::to_string(data.m_Hp) +
	                         " HpIncreasePerLevel: " + DataParsing::FloatToText(data.m_HpIncreasePerLevel) +
	                         " PrefWeaponStatLevelUp: " + DataParsing::FloatToText(data.m_PrefWeaponStatLevelUp));
}

} // namespace

PlayFabCharacterInfo& PlayFabCharacterInfo::Instance()
{
	static PlayFabCharacterInfo instance;
	return instance;
}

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

engine::Task PlayFabCharacterInfoSync::SyncCharacterInfo()
{
	WeaponDefs::ClearPreferredWeapons();
	AbilityDefs::ClearPassiveAbilities();
	return ReadTitleDataKey(
	    GlobalStrings::PreferredCharWeaponsAndPassiveAbilities, ReadCharacters,
	    [](bool inIsLoaded) { PlayFabCharacterInfo::Instance().m_SuccessfullyLoaded = inIsLoaded; });
}

PlayFabBaseCharData& PlayFabBaseCharData::Instance()
{
	static PlayFabBaseCharData instance;
	return instance;
}

engine::Task PlayFabBaseCharDataSync::SyncBaseCharData()
{
	return ReadTitleDataKey(GlobalStrings::BaseCharData, ReadBaseCharData,
	                        [](bool inIsLoaded) { PlayFabBaseCharData::Instance().m_SuccessfullyLoaded = inIsLoaded; });
}
