#pragma once

#include "engine/core/Component.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <string>
#include <vector>

namespace WeaponDefs
{
enum class WeaponClass : int;
}

// What a character prefers; names, as the title data have them.
struct PlayFabCharacterInfoItem
{
	std::string m_Name;
	float m_PreferredWeaponDamageMultiplier = 0.0f;
	std::string m_PreferredWeapon;
	std::string m_PreferredAbility;
	float m_PreferredAbilityValue = 0.0f;
};

struct PlayFabCharacterInfo
{
	static PlayFabCharacterInfo& Instance();
	// None when nobody is called exactly so.
	const PlayFabCharacterInfoItem* GetInfoByCharacterName(const std::string& inName) const;

	std::vector<PlayFabCharacterInfoItem> m_Characters;
	bool m_SuccessfullyLoaded = false;
};

// Tells the game's own tables which weapons and passive abilities characters have. Each keeps its first entry.
class PlayFabCharacterInfoSync
{
public:
	static void AssignPreferredWeaponInfo(const PlayFabCharacterInfoItem& inItem);
	static void AssignPreferredPassiveAbilityInfo(const PlayFabCharacterInfoItem& inItem);

	// In capitals or not, with or without blanks around. Whatever is not known has a value of its own.
	static PlayerDefs::PlayerCharacter GetPlayerCharacter(const PlayFabCharacterInfoItem& inItem);
	static WeaponDefs::WeaponClass GetPreferredWeapon(const PlayFabCharacterInfoItem& inItem);
	static PassiveAbilityType GetPreferredPassiveAbility(const PlayFabCharacterInfoItem& inItem);

	// Fetches all characters. Loads of the whole title data do without.
	static engine::Task SyncCharacterInfo();
};

// Marks a scene whose makers want the characters there; the load of the title data fetches them.
class PlayFabCharacterInfoSyncComponent final : public engine::Component
{
};

// The characters' health at a level.
struct PlayFabBaseCharData
{
	static PlayFabBaseCharData& Instance();

	bool m_SuccessfullyLoaded = false;
	int m_Level = 14;
	int m_Hp = 200;
	float m_HpIncreasePerLevel = 0.05f;
	float m_PrefWeaponStatLevelUp = 0.0f;
};

class PlayFabBaseCharDataSync
{
public:
	static engine::Task SyncBaseCharData();
};
