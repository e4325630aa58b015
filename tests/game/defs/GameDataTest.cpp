// Validates the game's own data.

#include "game/core/data/CsvParser.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextBaseSettings.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/defs/weapons/WeaponUpgradeDescription.h"
#include "tests/support/LogLines.h"

#include "engine/core/Resources.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;
using TextLocalization::TextBase;
using WeaponDefs::WeaponID;
using WeaponDefs::WeaponTypeCategory;

namespace
{

// Whether a weapon needs stats. Deployables and hand poses don't.
bool NeedsFigures(WeaponID inWeapon)
{
	const WeaponTypeCategory type = WeaponDefs::GetWeaponTypeCategory(inWeapon);
	return inWeapon != WeaponID::Error && type != WeaponTypeCategory::HandAnimation &&
	       type != WeaponTypeCategory::Ability;
}

bool IsFirearm(const WeaponItemDescription& inWeapon)
{
	return inWeapon.m_AmmoType != AmmoBaseType::None && inWeapon.m_AmmoType != AmmoBaseType::Explosive;
}

// Whether the server's fire rate limit accepts all honest shots at this rate. Shots may come 10% early, and the server
// allows 25% more than the rate within a second, which is too little for some low rates.
bool DoesTheServerAccept(float inRoundsPerMinute)
{
	const float shotsInASecond = std::floor(inRoundsPerMinute / 60.0f / 0.9f) + 1.0f;
	return shotsInASecond <= inRoundsPerMinute / 60.0f * 1.25f;
}

template <class Id>
void ExpectName(const std::string& inName, Id inId)
{
	EXPECT_THAT(inName, Not(IsEmpty())) << engine::EnumName(inId);
	EXPECT_THAT(inName, Not(HasSubstr("_"))) << "a key instead of a text";
}

} // namespace

TEST(GameData, LoadsWithoutWarnings)
{
	const LogLines log;
	ItemFactory::AllItems();
	EXPECT_THAT(log.Complaints(), IsEmpty());
}

TEST(GameData, EveryTextExistsInEveryLanguage)
{
	for (const std::string& file : TextBase::Settings()->m_StandardTextFiles)
	{
		const auto rows = DataParsing::CsvParser::ParseString(engine::Resources::Text(file).value_or(","));
		for (const std::vector<std::string>& row : rows)
		{
			EXPECT_EQ(row.size(), TextBase::Settings()->m_AvailableLanguages.size() + 1) << file << ": " << row.front();
			EXPECT_THAT(row, ::testing::Each(Not(IsEmpty()))) << file << ": " << row.front();
		}
	}
}

TEST(GameData, EverySelectableItemHasAName)
{
	engine::ForEachEnumerator<WeaponID>([](WeaponID inWeapon, std::string_view) {
		if (static_cast<int>(WeaponDefs::GetWeaponClass(inWeapon)) != 0)
		{
			ExpectName(WeaponDefs::GetName(inWeapon), inWeapon);
		}
	});
	for (const PlayerDefs::PlayerCharacter character : PlayerDefs::CharacterList())
	{
		ExpectName(PlayerDefs::GetName(character), character);
	}
	for (const MaskDefs::MaskID mask : MaskDefs::MaskList())
	{
		ExpectName(MaskDefs::GetName(mask), mask);
	}
	for (const ArmorDefs::ArmorID armor : ArmorDefs::ArmorList())
	{
		ExpectName(ArmorDefs::GetName(armor), armor);
	}
	for (const auto& [guid, description] : ItemFactory::AllItems())
	{
		EXPECT_THAT(description->LocalizedName(), Not(HasSubstr("!NoKey"))) << guid;
		EXPECT_THAT(description->LocalizedDescription(), Not(HasSubstr("!NoKey"))) << guid;
	}
}

TEST(GameData, WeaponStatsArePlausible)
{
	float quickest = 1.0f; // fire rate multiplier of all upgrades together
	for (const auto& [guid, upgrade] : ItemFactory::Weapons::GetWeaponUpgradeDescriptions())
	{
		for (const auto& [effect, value] : upgrade->m_UpgradeValues)
		{
			const bool isRate = effect == WeaponUpgradeEffect::RateOfFire || effect == WeaponUpgradeEffect::ReloadSpeed;
			quickest *= isRate ? value : 1.0f;
			EXPECT_TRUE(!isRate || value >= 1.0f) << guid;
		}
	}
	engine::ForEachEnumerator<WeaponID>([quickest](WeaponID inWeapon, std::string_view inName) {
		const auto& weapons = ItemFactory::Weapons::GetWeaponItemDescriptions();
		const auto found = weapons.find(inWeapon);
		EXPECT_EQ(found != weapons.end(), NeedsFigures(inWeapon)) << inName;
		if (found == weapons.end() || found->second->m_AmmoType == AmmoBaseType::None)
		{
			return;
		}
		const WeaponItemDescription& weapon = *found->second;
		EXPECT_GE(weapon.m_MagazineCapacity, 1) << inName;
		EXPECT_GE(weapon.m_MaxAmmoCapacity, weapon.m_MagazineCapacity) << inName;
		EXPECT_GE(weapon.m_Pellets, 1) << inName;
		EXPECT_GE(weapon.m_DamageMin, 1.0f) << inName;
		EXPECT_GE(weapon.m_DamageMax, weapon.m_DamageMin) << inName;
		EXPECT_EQ(weapon.m_DamageMax, std::trunc(weapon.m_DamageMax)) << "levels are computed with integers";
		EXPECT_GT(weapon.m_FalloffMax, weapon.m_FalloffMin) << inName;
		EXPECT_GE(weapon.m_HeadshotMult, 1.0f) << inName;
		if (IsFirearm(weapon))
		{
			const float rate = static_cast<float>(weapon.m_RPM);
			EXPECT_TRUE(DoesTheServerAccept(rate)) << inName;
			EXPECT_TRUE(DoesTheServerAccept(rate * quickest)) << inName;
			EXPECT_LE(rate * quickest, 1200.0f) << inName << " would be held back to a shot every 0.05 s";
			EXPECT_GT(weapon.m_ReloadTime, 1.0f) << inName;
			EXPECT_LT(weapon.m_ReloadTime, 6.0f) << inName;
			EXPECT_LT(weapon.m_Spread, 3.0f) << inName;
		}
		else
		{
			EXPECT_LE(weapon.m_RPM, 5) << inName << " takes it as the seconds of its fuse";
		}
	});
}

TEST(GameData, MoreArmourMeansLessSpeed)
{
	const auto& armors = ItemFactory::Armors::GetArmorDescriptions();
	EXPECT_EQ(armors.size(), 14u);
	for (const auto& [id, armor] : armors)
	{
		EXPECT_GT(armor->m_ArmorMax, 0.0f);
		for (const auto& [otherId, other] : armors)
		{
			EXPECT_EQ(armor->m_ArmorMax > other->m_ArmorMax, armor->m_Speed < other->m_Speed)
			    << engine::EnumName(id) << " and " << engine::EnumName(otherId);
		}
	}
}

TEST(GameData, EveryUpgradeHasASlotAndAnEffect)
{
	for (const auto& [guid, upgrade] : ItemFactory::Weapons::GetWeaponUpgradeDescriptions())
	{
		EXPECT_LT(static_cast<int>(upgrade->m_Slot), WeaponItem::UPGRADE_SLOTS) << guid;
		EXPECT_THAT(upgrade->m_UpgradeValues, Not(IsEmpty())) << guid;
		EXPECT_NE(upgrade->m_WhiteList.empty(), upgrade->m_BlackList.empty()) << guid;
	}
}

TEST(GameData, UpgradesApplyToTheWeaponsThatTheyFit)
{
	const auto plain = ItemFactory::Weapons::CreateWeapon(WeaponID::SPAS12, 1, "", 0);
	int larger = 0;
	for (const auto& [guid, upgrade] : ItemFactory::Weapons::GetWeaponUpgradeDescriptions())
	{
		if (std::ranges::find(upgrade->m_WhiteList, WeaponID::SPAS12) == upgrade->m_WhiteList.end())
		{
			continue;
		}
		const auto upgraded = ItemFactory::Weapons::CreateWeapon(WeaponID::SPAS12, 1, guid, 0);
		ASSERT_NE(upgraded->GetWeaponUpgrade(static_cast<int>(upgrade->m_Slot)), nullptr) << guid;
		upgraded->SetAmmoCount(0);
		upgraded->ReloadWeapon(0);
		EXPECT_GE(upgraded->AmmoCount(), plain->AmmoCount()) << guid;
		larger += upgraded->AmmoCount() > plain->AmmoCount() ? 1 : 0;
	}
	EXPECT_GT(larger, 0);
}
