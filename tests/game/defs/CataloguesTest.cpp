#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/characters/Portraits.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <set>

using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponClass;
using WeaponDefs::WeaponID;
using WeaponDefs::WeaponTypeCategory;

TEST(WeaponDefs, SanityCheckLogsNothing)
{
	int messages = 0;
	engine::Log::SetSink([&](engine::LogLevel, std::string_view) { ++messages; });
	WeaponDefs::DoSanityCheck();
	EXPECT_EQ(messages, 0);
}

TEST(WeaponDefs, IndicesOfWeaponsHaveNoGaps)
{
	int count = 0;
	engine::ForEachEnumerator<WeaponID>([&](WeaponID inWeapon, std::string_view inName) {
		EXPECT_EQ(WeaponDefs::GetWeaponIndex(inWeapon), count) << inName;
		EXPECT_EQ(WeaponDefs::GetWeaponIDFromIndex(count), inWeapon) << inName;
		++count;
	});
	EXPECT_EQ(WeaponDefs::GetWeaponIndex(WeaponID::ThrowingKnife), 23);
	EXPECT_EQ(WeaponDefs::GetWeaponIndex(static_cast<WeaponID>(50)), -1);
	EXPECT_EQ(WeaponDefs::GetWeaponIDFromIndex(-1), WeaponID::Error);
	EXPECT_EQ(WeaponDefs::GetWeaponIDFromIndex(count), WeaponID::Error);
}

TEST(WeaponDefs, WeaponsOfASlotHaveAFixedOrder)
{
	EXPECT_EQ(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Small),
	          (std::vector{WeaponID::Glock, WeaponID::Beretta, WeaponID::PaleComet, WeaponID::Sentinel44,
	                       WeaponID::Emblem38, WeaponID::Rage, WeaponID::Vesper11}));
	EXPECT_EQ(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Big),
	          (std::vector{WeaponID::Drummond60, WeaponID::M16, WeaponID::G36, WeaponID::AK5, WeaponID::AK74,
	                       WeaponID::Selenko, WeaponID::SPAS12, WeaponID::Valverde10, WeaponID::Volkov10G,
	                       WeaponID::Bulldozer, WeaponID::Gravebreaker, WeaponID::Kestrel77, WeaponID::Morrow55}));
	EXPECT_TRUE(WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Melee).empty());
}

// The numbers also select animations and bonuses on other machines. These are the surprising ones.
TEST(WeaponDefs, SlotTypeAndClassOfUnusualWeapons)
{
	struct Case
	{
		WeaponID Weapon;
		WeaponDefs::WeaponSlot Slot;
		WeaponTypeCategory Type;
		int Class;
	};
	const Case cases[] = {{WeaponID::Error, WeaponDefs::WeaponSlot::None, WeaponTypeCategory::None, 0},
	                      {WeaponID::Kestrel77, WeaponDefs::WeaponSlot::Big, WeaponTypeCategory::Rifle, 6},
	                      {WeaponID::Vesper11, WeaponDefs::WeaponSlot::Small, WeaponTypeCategory::Pistol, 3},
	                      {WeaponID::Selenko, WeaponDefs::WeaponSlot::Big, WeaponTypeCategory::Rifle, 3},
	                      {WeaponID::Bulldozer, WeaponDefs::WeaponSlot::Big, WeaponTypeCategory::Shotgun, 11},
	                      {WeaponID::FragGrenade, WeaponDefs::WeaponSlot::Explosive, WeaponTypeCategory::None, 7},
	                      {WeaponID::Paralyzer, WeaponDefs::WeaponSlot::Special, WeaponTypeCategory::Special, 0}};
	for (const Case& expected : cases)
	{
		EXPECT_EQ(WeaponDefs::GetWeaponSlot(expected.Weapon), expected.Slot);
		EXPECT_EQ(WeaponDefs::GetWeaponTypeCategory(expected.Weapon), expected.Type);
		EXPECT_EQ(static_cast<int>(WeaponDefs::GetWeaponClass(expected.Weapon)), expected.Class);
	}
	EXPECT_EQ(WeaponDefs::FindWeaponTypeCategory(WeaponID::Error), std::nullopt);
	EXPECT_EQ(WeaponDefs::FindWeaponTypeCategory(WeaponID::Mask), WeaponTypeCategory::None);
}

TEST(WeaponDefs, FirstPreferredWeaponOfACharacterStays)
{
	using WeaponDefs::PreferredWeaponInfo;
	const auto rifle = std::make_shared<PreferredWeaponInfo>(PreferredWeaponInfo{WeaponClass::Rifle, 2.0f});
	WeaponDefs::AddPreferredWeaponInfo(PlayerCharacter::Rigby, rifle);
	EXPECT_EQ(WeaponDefs::GetPreferredWeaponInfo(PlayerCharacter::Rigby)->m_WeaponClass, WeaponClass::Shotgun);
	WeaponDefs::ClearPreferredWeapons();
	EXPECT_EQ(WeaponDefs::GetPreferredWeaponInfo(PlayerCharacter::Rigby), nullptr);
	WeaponDefs::AddPreferredWeaponInfo(PlayerCharacter::Rigby, rifle);
	EXPECT_EQ(WeaponDefs::GetPreferredWeaponInfo(PlayerCharacter::Rigby), rifle);
}

TEST(AbilityDefs, PassiveAbilityValuesAreRoundedHalfToEven)
{
	using AbilityDefs::GetPassiveAbilityValue;
	using AbilityDefs::PassiveAbilityInfo;
	EXPECT_EQ(GetPassiveAbilityValue(PlayerCharacter::Rigby, PassiveAbilityType::ReloadSpeed), 40);
	EXPECT_EQ(GetPassiveAbilityValue(PlayerCharacter::Rigby, PassiveAbilityType::RunSpeed), 0);
	EXPECT_EQ(GetPassiveAbilityValue(PlayerCharacter::Corwyn, PassiveAbilityType::ReviveTime), 0);

	AbilityDefs::ClearPassiveAbilities();
	for (const float value : {12.5f, 99.0f})
	{
		AbilityDefs::AddPassiveAbilityInfo(
		    PlayerCharacter::Marlow,
		    std::make_shared<PassiveAbilityInfo>(PassiveAbilityInfo{PassiveAbilityType::Armour, value}));
	}
	EXPECT_EQ(GetPassiveAbilityValue(PlayerCharacter::Marlow, PassiveAbilityType::Armour), 12);
	AbilityDefs::GetPassiveAbilityInfo(PlayerCharacter::Marlow)->m_Value = 13.5f;
	EXPECT_EQ(GetPassiveAbilityValue(PlayerCharacter::Marlow, PassiveAbilityType::Armour), 14);
}

TEST(PlayerDefs, EveryCharacterHasAUniquePortrait)
{
	std::set<int> others{GlobalStrings::DefaultPlayerIcon}; // the default portrait
	for (const PlayerCharacter character : PlayerDefs::CharacterList())
	{
		const int portrait = PlayerDefs::GetPortrait(character, PlayerDefs::GetMaskForCharacter(character));
		EXPECT_TRUE(others.insert(portrait).second) << PlayerDefs::GetName(character);
	}
}
