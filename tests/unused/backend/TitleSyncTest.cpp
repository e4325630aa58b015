#include "unused/backend/player/PlayFabBaseCharData.h"
#include "unused/backend/title/PlayFabCardTitleData.h"

#include "tests/game/backend/TitleSyncTest.h"

#include <gtest/gtest.h>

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
