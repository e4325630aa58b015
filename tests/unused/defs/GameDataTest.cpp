/*
 * Checks the game's own data instead of a small test set: each listed ability must load, have its
 * texts and at least one upgrade level per value. A second pass compares the effect types with the
 * text keys.
 */
#include "game/core/text/TextBase.h"
#include "game/core/text/TextBaseSettings.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/weapons/WeaponUpgradeDescription.h"
#include "unused/defs/abilities/Ability.h"
#include "unused/defs/abilities/AbilityManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using ::testing::HasSubstr;
using ::testing::Not;
using TextLocalization::TextBase;

TEST(GameData, EveryAbilityHasItsTexts)
{
	const Abilities::AbilityManager abilities;
	for (const AbilityType type : AbilityDefs::AbilityList())
	{
		const Ability* ability = abilities.GetAbility(type);
		ASSERT_NE(ability, nullptr) << engine::EnumName(type);
		// All texts of an ability are joined, so that one search for the marker of a missing key
		// covers them.
		std::string text = ability->LocalizedName() + ability->LocalizedDescription();
		for (const auto& [label, value] : ability->LocalizedData())
		{
			text += label + value;
		}
		for (int i = 0; i < ability->AbilityValueCount(); ++i)
		{
			text += ability->GetLocalizedValueName(i) + ability->GetLocalizedValueDescription(i);
			EXPECT_GT(ability->GetMaxUpgradeLevel(i), 0);
		}
		EXPECT_THAT(text, Not(HasSubstr("!NoKey")));
		// The backend's records hold whole numbers only: a fraction would be cut off.
		EXPECT_EQ(ability->Amount, std::trunc(ability->Amount)) << engine::EnumName(type);
	}
	engine::ForEachEnumerator<AbilityEffectType>([](AbilityEffectType inType, std::string_view inName) {
		// The comparison works both ways: each effect type needs a text, and Undefined must have
		// none.
		EXPECT_EQ(TextBase::KeyExists("AbilityEffect_" + std::string(inName)), inType != AbilityEffectType::Undefined)
		    << inName;
	});
}
