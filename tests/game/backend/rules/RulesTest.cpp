#include "game/backend/rules/LevelCosts.h"
#include "game/backend/rules/Prices.h"
#include "game/backend/rules/SafeRules.h"

#include <gtest/gtest.h>

TEST(PricesTest, GoldReplacesMissingCash)
{
	constexpr std::pair<std::int64_t, int> PRICES[] = {
	    {-5, 1},      {0, 1},        {16, 1},       {17, 1},        {100, 6},       {500, 30},
	    {999, 59},    {1000, 60},    {1001, 60},    {5000, 255},    {9999, 499},    {10000, 500},
	    {10001, 500}, {50000, 2277}, {99999, 4499}, {100000, 4500}, {150000, 6722}, {1000000, 44500},
	};
	for (const auto& [cash, gold] : PRICES)
	{
		EXPECT_EQ(Prices::InstantGoldForCash(cash), gold) << cash;
	}
}

TEST(PricesTest, OpeningASafeCostsOneGoldPerStartedTenMinutes)
{
	constexpr std::int64_t SECOND = 1000;
	constexpr std::int64_t MINUTE = 60 * SECOND;
	constexpr std::pair<std::int64_t, int> PRICES[] = {{-MINUTE, 0},
	                                                   {0, 0},
	                                                   {59 * SECOND, 0},
	                                                   {MINUTE, 1},
	                                                   {10 * MINUTE + 59 * SECOND, 1},
	                                                   {11 * MINUTE, 2},
	                                                   {180 * MINUTE, 18},
	                                                   {480 * MINUTE, 48}};
	for (const auto& [left, gold] : PRICES)
	{
		EXPECT_EQ(Prices::OpenNow(left), gold) << left;
	}
}

TEST(PricesTest, RareCardsOfAnOfferCostMore)
{
	EXPECT_EQ(Prices::DailyOffer(Rarity::Standard, 3), 30);
	EXPECT_EQ(Prices::DailyOffer(Rarity::Rare, 2), 200);
	EXPECT_EQ(Prices::DailyOffer(Rarity::Epic, 1), 1000);
	EXPECT_EQ(Prices::DailyOffer(Rarity::Legendary, 2), 80000);
	EXPECT_EQ(Prices::DailyOffer(Rarity::None, 5), 0);
}

TEST(LevelCostsTest, RareItemsHaveFewerAndMoreExpensiveLevels)
{
	std::vector<int> costs(19);
	for (std::size_t i = 0; i < costs.size(); ++i)
	{
		costs[i] = static_cast<int>(i);
	}
	constexpr int STANDARD = 1;
	constexpr int RARE = 3;
	constexpr int LEGENDARY = 14;
	EXPECT_EQ(LevelCosts::Cards(costs, STANDARD, 19), 18);
	EXPECT_EQ(LevelCosts::Cards(costs, STANDARD, 20), std::nullopt);
	EXPECT_EQ(LevelCosts::Cards(costs, RARE, 17), 16);
	EXPECT_EQ(LevelCosts::Cards(costs, RARE, 18), std::nullopt);
	EXPECT_EQ(LevelCosts::Cards(costs, LEGENDARY, 6), 5);
	EXPECT_EQ(LevelCosts::Cards(costs, LEGENDARY, 7), std::nullopt);
	EXPECT_EQ(LevelCosts::Cash(costs, STANDARD, 1), 0);
	EXPECT_EQ(LevelCosts::Cash(costs, RARE, 1), 2);
	EXPECT_EQ(LevelCosts::Cash(costs, RARE, 17), 18);
	EXPECT_EQ(LevelCosts::Cash(costs, RARE, 18), std::nullopt);
	EXPECT_EQ(LevelCosts::Cash(costs, RARE, 0), std::nullopt);
}

TEST(SafeRulesTest, HalfCardsAreRoundedToEven)
{
	EXPECT_EQ(SafeRules::ContentsAtRank(10, 50, 8, 35, 3).Cards, 12);
	EXPECT_EQ(SafeRules::ContentsAtRank(10, 50, 8, 35, 5).Cards, 12);
	const SafeRules::Contents large = SafeRules::ContentsAtRank(80, 800, 8, 35, 10);
	EXPECT_EQ(large.Cards, 160);
	EXPECT_EQ(large.Rare, 20);
	EXPECT_EQ(large.Epic, 4);
}

TEST(SafeRulesTest, AtMostThreeFreeSafesAccumulate)
{
	constexpr std::int64_t PERIOD = 1000;
	EXPECT_EQ(SafeRules::FreeSafesReady(0, PERIOD, PERIOD), 0);
	EXPECT_EQ(SafeRules::FreeSafesReady(0, PERIOD + 1, PERIOD), 1);
	EXPECT_EQ(SafeRules::FreeSafesReady(0, 50 * PERIOD, PERIOD), 3);
	EXPECT_EQ(SafeRules::FreeSafesReady(PERIOD, 0, PERIOD), 0);

	EXPECT_EQ(SafeRules::TimerAfterFreeSafe(0, PERIOD, PERIOD), 0);
	EXPECT_EQ(SafeRules::TimerAfterFreeSafe(0, PERIOD + 1, PERIOD), PERIOD);
	// All three can be claimed at the same time.
	std::int64_t timer = 0;
	for (int left = 3; left > 0; --left)
	{
		EXPECT_EQ(SafeRules::FreeSafesReady(timer, 50 * PERIOD, PERIOD), left);
		timer = SafeRules::TimerAfterFreeSafe(timer, 50 * PERIOD, PERIOD);
	}
	EXPECT_EQ(SafeRules::FreeSafesReady(timer, 50 * PERIOD, PERIOD), 0);
}
