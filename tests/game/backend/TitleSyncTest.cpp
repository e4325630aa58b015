#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "game/backend/player/PlayFabCharacterInfoSync.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "unused/backend/player/PlayFabBaseCharData.h"
#include "unused/backend/title/PlayFabCardTitleData.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponClass;

namespace
{

class TitleReader final : public engine::Component
{
};
const engine::Registration<TitleReader> TITLE_READER("TitleReader");

class TitleSyncTest : public testing::Test
{
protected:
	~TitleSyncTest() override
	{
		engine::Scenes::Clear();
		BackendService::SetCurrent(nullptr);
	}

	// Runs the task with title data that contain this text under the key.
	static void Sync(engine::Task inTask, const std::string& inKey, const std::string& inText)
	{
		Json data{Json::Object()};
		data.Set(inKey, inText);
		FakeBackend::Install().On("GetTitleData", Json(Json::Object{{"Data", data}}).Write());
		auto& reader = engine::SceneObject::Create("Reader").AddComponent<TitleReader>();
		const engine::TaskHandle run = reader.StartTask(std::move(inTask));
		RunSeconds(0.2);
		EXPECT_FALSE(run.IsRunning());
	}
};

} // namespace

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

TEST_F(TitleSyncTest, BaseHealthComesFromTheFirstRecordOnly)
{
	const PlayFabBaseCharData& data = PlayFabBaseCharData::Instance();
	Sync(PlayFabBaseCharDataSync::SyncBaseCharData(), "BaseCharData", R"({"Level": 3, "HP": 90})");
	EXPECT_FALSE(data.m_SuccessfullyLoaded);
	EXPECT_EQ(data.m_Hp, 200);
	Sync(PlayFabBaseCharDataSync::SyncBaseCharData(), "BaseCharData",
	     R"([{"Level": 3, "HP": 89.6, "HpIncreasePerLevel": 0.25}, {"Level": 4, "HP": 10}])");
	EXPECT_TRUE(data.m_SuccessfullyLoaded);
	EXPECT_EQ(data.m_Level, 3);
	EXPECT_EQ(data.m_Hp, 90);
	EXPECT_FLOAT_EQ(data.m_HpIncreasePerLevel, 0.25f);
}

TEST_F(TitleSyncTest, LevelTablesAreReadRowByRow)
{
	const auto& cards = PlayFabCardTitleData::Instance();
	Sync(PlayFabCardTitleDataSync::SyncCardTitleData(), "Cards",
	     R"([{"Level": 1, "Standart": 2, "Epic": 9}, 7, {"Level": 2, "Rare": 5, "Epic": "many"}])");
	EXPECT_TRUE(cards.m_SuccessfullyLoaded);
	ASSERT_NE(cards.GetLevelData(2), nullptr);
	EXPECT_EQ(cards.GetLevelData(2)->Rare, 5);
	EXPECT_EQ(cards.GetLevelData(2)->Epic, 0);
	EXPECT_EQ(cards.GetLevelData(3), nullptr);

	const auto& cash = PlayFabCashTitleData::Instance();
	Sync(PlayFabCashTitleDataSync::SyncCashTitleData(), "Cash", R"([{"Level": 1, "Legendary": 40}, {"Rare": 5}])");
	EXPECT_FALSE(cash.m_SuccessfullyLoaded) << "a row without a level";
	ASSERT_NE(cash.GetLevelData(1), nullptr);
	EXPECT_EQ(cash.GetLevelData(1)->Legendary, 40);
	Sync(PlayFabCashTitleDataSync::SyncCashTitleData(), "Somewhere else", "[]");
	EXPECT_FALSE(cash.m_SuccessfullyLoaded);

	Sync(PlayFabStatsProgressionTitleDataSync::SyncStatsProgressionTitleData(), "StatsProgression", "[]");
	EXPECT_EQ(PlayFabStatsProgressionTitleData::Instance().GetLevelData(1), nullptr);
}
