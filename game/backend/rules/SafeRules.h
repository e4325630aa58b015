#pragma once

#include <cstdint>

// The contents of safes, and when free ones are ready.
namespace SafeRules
{

constexpr int FREE_SAFE = 0; // its ID

struct Contents
{
	int Cards = 0; // including rare and epic ones
	int Rare = 0;
	int Epic = 0;
};

// For a safe won at that rank. inStart: cards at rank 0. inExtra: additional cards per 100 ranks. Every inRareEvery-th
// card is rare, every inEpicEvery-th one epic.
Contents ContentsAtRank(int inStart, int inExtra, int inRareEvery, int inEpicEvery, int inRankId);

// One free safe becomes ready per period after inTimer, up to three.
int FreeSafesReady(std::int64_t inTimer, std::int64_t inNow, std::int64_t inPeriod);
// The timer after one of them is opened. If three were ready, any further time is lost.
std::int64_t TimerAfterFreeSafe(std::int64_t inTimer, std::int64_t inNow, std::int64_t inPeriod);

} // namespace SafeRules
