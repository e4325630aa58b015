#include "game/backend/rules/SafeRules.h"

#include <algorithm>
#include <cmath>

namespace SafeRules
{

constexpr int MAX_FREE_SAFES = 3;

Contents ContentsAtRank(int inStart, int inExtra, int inRareEvery, int inEpicEvery, int inRankId)
{
	// Rounds halves to even.
	const int cards = inStart + static_cast<int>(std::nearbyint(inExtra * inRankId / 100.0));
	return {cards, inRareEvery > 0 ? cards / inRareEvery : 0, inEpicEvery > 0 ? cards / inEpicEvery : 0};
}

int FreeSafesReady(std::int64_t inTimer, std::int64_t inNow, std::int64_t inPeriod)
{
	// Exactly one period is not yet enough.
	const std::int64_t passed = inNow - inTimer - 1;
	return inPeriod <= 0 || passed < 0 ? 0
	                                   : static_cast<int>(std::min<std::int64_t>(passed / inPeriod, MAX_FREE_SAFES));
}

std::int64_t TimerAfterFreeSafe(std::int64_t inTimer, std::int64_t inNow, std::int64_t inPeriod)
{
	const int ready = FreeSafesReady(inTimer, inNow, inPeriod);
	// One millisecond more than the periods, or one of the others would not be ready until the clock moves.
	return ready == MAX_FREE_SAFES ? inNow - (MAX_FREE_SAFES - 1) * inPeriod - 1
	       : ready > 0             ? inTimer + inPeriod
	                               : inTimer;
}

} // namespace SafeRules
