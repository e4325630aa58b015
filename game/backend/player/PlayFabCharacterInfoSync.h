#pragma once

#include "engine/core/Task.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <string>
#include <vector>

namespace WeaponDefs
{
enum class WeaponClass : int;
}

// Preferred weapon and passive ability of a character, by their names in the title data.
struct PlayFabCharacterInfoItem
{
	std::string m_Name;
	float m_PreferredWeaponDamageMultiplier = 0.0f;
	std::string m_PreferredWeapon;
	std::string m_PreferredAbility;
	float m_PreferredAbilityValue = 0.0f;
};

// The characters that `PlayFabCharacterInfoSync::SyncCharacterInfo` has loaded.
struct PlayFabCharacterInfo
{
	static PlayFabCharacterInfo& Instance();

	std::vector<PlayFabCharacterInfoItem> m_Characters;
	bool m_SuccessfullyLoaded = false;

	// --- Not called yet ---
	// Returns nullptr if not found. Case-sensitive.
	const PlayFabCharacterInfoItem* GetInfoByCharacterName(const std::string& inName) const;
};

// Fills the game's tables of preferred weapons and passive abilities by character. The first entry for a character
// wins.
class PlayFabCharacterInfoSync
{
public:
	static void AssignPreferredWeaponInfo(const PlayFabCharacterInfoItem& inItem);
	static void AssignPreferredPassiveAbilityInfo(const PlayFabCharacterInfoItem& inItem);

	// These ignore case and surrounding blanks. Unknown names give `Unknown` or `None`.
	static PlayerDefs::PlayerCharacter GetPlayerCharacter(const PlayFabCharacterInfoItem& inItem);
	static WeaponDefs::WeaponClass GetPreferredWeapon(const PlayFabCharacterInfoItem& inItem);
	static PassiveAbilityType GetPreferredPassiveAbility(const PlayFabCharacterInfoItem& inItem);

	// --- Not called yet ---
	// Loads only the characters from the title data. `PfGameData` loads them with all other title data.
	static engine::Task SyncCharacterInfo();
};
