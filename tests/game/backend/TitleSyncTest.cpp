#include "game/backend/player/PlayFabCharacterInfoSync.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include "tests/game/backend/TitleSyncTest.h"

#include <gtest/gtest.h>

using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponClass;

TEST_F(TitleSyncTest, CharacterPreferencesComeFromTitleDataAndTheFirstRecordWins)
{
	Sync(PlayFabCharacterInfoSync::SyncCharacterInfo(), "PreferredCharWeaponsAndPassiveAbilities", R"([
		{"Name": " Marlow ", "PreferredWeapon": "SNIPERRIFLE", "PreferredAbility": "JamDrill", "PreferredAbilityValue": 15, "DamageMultiplier": 1.5},
		"no character",
		{"Name": "Ashcombe", "PreferredWeapon": "Pistol", "PreferredAbility": "Singing"},
		{"Name": "Penrose", "PreferredWeapon": "Rifle", "PreferredAbility": "Armour"}])");
	const PlayFabCharacterInfo& info = PlayFabCharacterInfo::Instance();
	EXPECT_TRUE(info.m_SuccessfullyLoaded);
	ASSERT_EQ(info.m_Characters.size(), 3u);
	EXPECT_EQ(info.GetInfoByCharacterName("penrose"), nullptr);
	EXPECT_EQ(info.GetInfoByCharacterName("Penrose"), &info.m_Characters[2]);

	struct Case
	{
		PlayerCharacter Character;
		WeaponClass Weapon;
		float Damage;
		PassiveAbilityType Ability;
		float Strength;
	};
	for (const Case& expected :
	     {Case{PlayerCharacter::Marlow, WeaponClass::SniperRifle, 1.5f, PassiveAbilityType::JamDrill, 0.15f},
	      Case{PlayerCharacter::Penrose, WeaponClass::Unknown, 1.0f, PassiveAbilityType::None, 1.0f}})
	{
		const auto weapon = WeaponDefs::GetPreferredWeaponInfo(expected.Character);
		ASSERT_NE(weapon, nullptr);
		EXPECT_EQ(weapon->m_WeaponClass, expected.Weapon);
		EXPECT_FLOAT_EQ(weapon->m_WeaponDamageMultiplier, expected.Damage);
		const auto ability = AbilityDefs::GetPassiveAbilityInfo(expected.Character);
		ASSERT_NE(ability, nullptr);
		EXPECT_EQ(ability->m_Type, expected.Ability);
		EXPECT_FLOAT_EQ(ability->m_Value, expected.Strength);
	}
	// A character without a weapon stops the import.
	Sync(PlayFabCharacterInfoSync::SyncCharacterInfo(), "PreferredCharWeaponsAndPassiveAbilities",
	     R"([{"Name": "Rigby"}])");
	EXPECT_FALSE(info.m_SuccessfullyLoaded);
}
