#include "game/defs/items/LevelStats.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

TEST(LevelStatsTest, BaseValuesApplyUntilAllDataAreSet)
{
	EXPECT_TRUE(LevelStats::IsValid());
	EXPECT_EQ(LevelStats::GetHp(5, Rarity::Standard), 200.0f);
	LevelStats::SetRarity(1, 3, 8, 14);
	EXPECT_FALSE(LevelStats::IsValid());
	EXPECT_EQ(LevelStats::GetHp(5, Rarity::Standard), 200.0f);
	EXPECT_EQ(LevelStats::GetWeaponDmg(5, 40, Rarity::Epic), 40.0f);
}

TEST(LevelStatsTest, LevelsAndRaritiesImproveItems)
{
	LevelStats::SetCharData(0.05f, 100.0f, 14);
	LevelStats::SetRarity(1, 3, 8, 14);
	LevelStats::SetArmourData(1.1f);
	LevelStats::SetAbilityMultiplier(1.05f);
	LevelStats::SetPassiveMax(20);
	ASSERT_TRUE(LevelStats::IsValid());
	EXPECT_EQ(LevelStats::GetHp(14, Rarity::Standard), 100.0f);
	EXPECT_EQ(LevelStats::GetHp(15, Rarity::Standard), 104.0f);
	EXPECT_EQ(LevelStats::GetHp(13, Rarity::Standard), 95.0f);
	EXPECT_EQ(LevelStats::GetHp(12, Rarity::Rare), 100.0f) << "rare items count as two levels higher";
	EXPECT_EQ(LevelStats::GetLevel(19, Rarity::Rare), 20);
	EXPECT_EQ(LevelStats::GetWeaponDmgFull(14, 40, Rarity::Standard), 40.0f);
	EXPECT_EQ(LevelStats::GetWeaponDmgFull(15, 40, Rarity::Standard), 42.0f);
	EXPECT_EQ(LevelStats::CheckAndGetMaxLevel(19, Rarity::Rare), 18);
	EXPECT_EQ(LevelStats::CheckAndGetCompetitionLevel(19, Rarity::Rare), 12);
	EXPECT_EQ(LevelStats::GetArmour(20, 50, Rarity::Standard), 50.0f);
	const float armour = LevelStats::GetArmour(10, 50, Rarity::Standard);
	LevelStats::SetArmourData(1.2f);
	EXPECT_LT(LevelStats::GetArmour(10, 50, Rarity::Standard), armour) << "new stats apply at once";

	EXPECT_THAT(LevelStats::GetRarityList(3), ElementsAre(Rarity::Standard, Rarity::Rare));
	EXPECT_EQ(LevelStats::GetRarityList(25).size(), 4u);
	const LogLines log;
	EXPECT_THAT(LevelStats::GetRarityList(0), ElementsAre(Rarity::Standard));
	EXPECT_EQ(log.Complaints().size(), 1u);
}

TEST(LevelStatsTest, DpsDependsOnMagazineAndPellets)
{
	EXPECT_EQ(LevelStats::GetDps(10.0f, 600, 5, 1), 50.0f);
	EXPECT_EQ(LevelStats::GetDps(10.0f, 120, 30, 8), 160.0f);
	EXPECT_EQ(LevelStats::GetDps(10.0f, 90, 30, 1), 15.0f);
}
