#include "game/backend/rules/Prices.h"

#include <algorithm>
#include <iterator>

namespace Prices
{

namespace
{

struct GoldPoint
{
	int Cash;
	int Gold;
};
// Interpolated linearly in between, and extrapolated beyond the last point.
constexpr GoldPoint GOLD_FOR_CASH[] = {{16, 1}, {1000, 60}, {10000, 500}, {100000, 4500}};

constexpr std::int64_t OPEN_NOW_MINUTES_PER_GOLD = 10;

} // namespace

int DailyOffer(Rarity inRarity, int inAmount)
{
	constexpr int CASH_PER_CARD[] = {10, 100, 1000, 40000};
	const auto index = static_cast<std::size_t>(inRarity);
	return index < std::size(CASH_PER_CARD) ? inAmount * CASH_PER_CARD[index] : 0;
}

int InstantGoldForCash(std::int64_t inCash)
{
	if (inCash <= GOLD_FOR_CASH[0].Cash)
	{
		return GOLD_FOR_CASH[0].Gold;
	}
	const GoldPoint* from = GOLD_FOR_CASH;
	while (from + 2 < std::end(GOLD_FOR_CASH) && inCash > from[1].Cash)
	{
		++from;
	}
	const float part = static_cast<float>(inCash - from->Cash) / static_cast<float>(from[1].Cash - from->Cash);
	return from->Gold + static_cast<int>(part * static_cast<float>(from[1].Gold - from->Gold));
}

int OpenNow(std::int64_t inMillisecondsLeft)
{
	const std::int64_t minutes = std::max<std::int64_t>(inMillisecondsLeft, 0) / 60'000;
	return static_cast<int>((minutes + OPEN_NOW_MINUTES_PER_GOLD - 1) / OPEN_NOW_MINUTES_PER_GOLD);
}

int ShopSafe(int inStart, int inExtra, int inRankId)
{
	return inStart + inRankId * inExtra;
}

} // namespace Prices
