// The page of an item promises improvements for its next level, which costs cards and cash. They must take effect in a
// match.

#include "apps/scripted/SampleAccount.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Template.h"
#include "engine/ui/Label.h"
#include "game/ExecutionOrder.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/menus/loadouts/inventory/UiItemInfoStats.h"
#include "game/weapons/bots/AIAbilityBase.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "tests/game/player/FirstPersonScene.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

using engine::SceneObject;
using engine::Template;

namespace
{

using ItemValues = std::vector<float>;

template <class Id>
Id IdOf(const TokenData& inItem)
{
	return engine::EnumFromName<Id>(inItem.ItemID).value();
}

// Returns how many values on the page will grow with the next level; 0 at the highest one.
int CountPromisedGains(UiItemInfoStats& outPage, const TokenDataPtr& inItem, int inLevel)
{
	InventoryItem owned;
	owned.Level = inLevel;
	outPage.LoadItemInfoStats({inItem, &owned});
	const SceneObject& gains = *outPage.Holder().Find("Next/Rows");
	const std::vector<SceneObject*> cells = gains.Children();
	return static_cast<int>(std::count_if(cells.begin(), cells.end(), [](SceneObject* inCell) {
		return std::strtof(inCell->GetComponentInChildren<engine::Label>()->Text().c_str(), nullptr) > 0.0f;
	}));
}

// Returns the rounds that an empty gun has after an ammo drop, limited by what it can carry.
float RoundsFromDrop(float inPercent)
{
	const auto gun = ItemFactory::Weapons::CreateWeapon(WeaponDefs::WeaponID::M16, 1, "", 0);
	gun->SetTotalAmmoCount(0);
	gun->FillExtraAmmo(inPercent / 100.0f);
	return static_cast<float>(gun->TotalAmmoCount());
}

// Returns the values of a player's ability or of a bot's, depending on the type.
template <class Ability>
ItemValues ValuesOfAbility(const std::string& inTemplate, AbilityType inType, int inLevel)
{
	SceneObject& body = SceneObject::Create("Body");
	HumanData::ItemLevels levels{};
	levels[static_cast<std::size_t>(ClassBuild::LevelIndices::Ability)] = inLevel;
	body.AddComponent<PlayerData>().SetInventoryItemLevels(levels);
	auto& ability = *Template::Load("Abilities/" + inTemplate).Instantiate(&body)->GetComponent<Ability>();
	ability.SetupAbility(inType);
	const auto& values = (const AbilityValues&)ability; // a protected base of players' abilities
	const float amount = inType == AbilityType::AmmoDrop ? RoundsFromDrop(values.m_Amount) : values.m_Amount;
	const ItemValues itemValues{amount, values.m_Damage, values.m_Duration};
	body.Destroy();
	return itemValues;
}

// Returns all values that the item's level changes in a match. Abilities have a second list, for bots.
std::vector<ItemValues> ValuesInMatch(const TokenData& inItem, int inLevel)
{
	switch (inItem.Category)
	{
	case Category::Throw:
	{
		const auto thrown = IdOf<WeaponDefs::WeaponID>(inItem);
		const auto base = static_cast<int>(ItemFactory::Weapons::GetWeaponDescription(thrown)->m_DamageMax);
		return {{LevelStats::GetThrownEffect(thrown, inLevel, base, inItem.Rarity)}};
	}
	case Category::Armor:
		return {{WornArmour(PlayerDefs::PlayerCharacter::Unknown, 1, IdOf<ArmorDefs::ArmorID>(inItem), inLevel)}};
	case Category::Character:
	{
		const auto character = IdOf<PlayerDefs::PlayerCharacter>(inItem);
		const auto skill = AbilityDefs::GetPassiveAbilityInfo(character);
		return {{LevelStats::GetHp(inLevel, inItem.Rarity), PassiveBonus(character, inLevel, skill->m_Type)}};
	}
	case Category::Ability:
	{
		const auto type = IdOf<AbilityType>(inItem);
		return {ValuesOfAbility<AbilityBase>(inItem.ItemID, type, inLevel),
		        ValuesOfAbility<AIAbilityBase>("AI_" + inItem.ItemID, type, inLevel)};
	}
	default:
		return {};
	}
}

int CountGains(const ItemValues& inBefore, const ItemValues& inAfter)
{
	int gains = 0;
	for (std::size_t i = 0; i < inBefore.size(); ++i)
	{
		gains += inAfter[i] > inBefore[i] ? 1 : 0;
	}
	return gains;
}

} // namespace

// Guns are left out: matches truncate their damage to whole numbers, so that some levels only take effect with the next
// one.
TEST(UpgradeEffectsTest, UpgradesImproveAllValuesShownOnTheItemPage)
{
	SetUpExecutionOrder();
	ASSERT_TRUE(SampleAccount::LoadTitle());
	auto& page = *Template::Load("Menu/Stats").Instantiate()->GetComponent<UiItemInfoStats>();
	std::vector<std::string> empty;
	int upgrades = 0;
	for (const auto& [name, item] : PfGameData::TokensData)
	{
		for (int level = 1; level < LevelStats::MAX_LVL; ++level)
		{
			const int promised = CountPromisedGains(page, item, level);
			const std::vector<ItemValues> before = ValuesInMatch(*item, level);
			const std::vector<ItemValues> after = ValuesInMatch(*item, level + 1);
			upgrades += promised > 0 && !before.empty() ? 1 : 0;
			for (std::size_t i = 0; i < before.size(); ++i)
			{
				if (CountGains(before[i], after[i]) < promised)
				{
					empty.push_back(name + " to level " + std::to_string(level + 1));
				}
			}
		}
	}
	EXPECT_THAT(empty, testing::IsEmpty());
	EXPECT_GT(upgrades, 300) << "the pages promise nothing";
}

TEST(UpgradeEffectsTest, FlashDurationIsNotRoundedToSeconds)
{
	constexpr int LEVEL = 7;
	ASSERT_TRUE(SampleAccount::LoadTitle());
	FirstPersonScene scene;
	scene.Others = {WeaponDefs::WeaponID::FlashGrenade};
	scene.Level = LEVEL;
	scene.Spawn(WeaponDefs::WeaponID::M16);
	scene.Input.Press(engine::KeyCode::G, 0.1);
	const GrenadeBullet* grenade = nullptr;
	for (int i = 0; i < 90 && grenade == nullptr; ++i)
	{
		RunFrame();
		grenade = engine::FindComponent<GrenadeBullet>();
	}
	ASSERT_NE(grenade, nullptr);
	const float seconds = LevelStats::GetFlashGrenadeDuration(LEVEL, 3, PfGameData::GetRarity("FlashGrenade"));
	EXPECT_NE(seconds, std::floor(seconds));
	EXPECT_EQ(grenade->Properties().SecondaryDamage, seconds);
}
