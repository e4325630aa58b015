#pragma once

#include <cstdint>

// How much a safe holds, and when free ones are ready.
namespace SafeRules
{

struct Contents
{
	int Cards = 0; // all of them
	int Rare = 0;
	int Epic = 0;
};

// For a safe that was won at that rank. The kind of safe gives the cards at the lowest rank, what a hundred ranks would
// add, and at every how many-th card a rare and an epic one lies.
Contents ContentsAtRank(int inStart, int inExtra, int inRareEvery, int inEpicEvery, int inRankId);

// One becomes ready after each period, up to three; counted from the timer's moment.
int FreeSafesReady(std::int64_t inTimer, std::int64_t inNow, std::int64_t inPeriod);
// The timer once one of them is taken. With three, what has passed beyond is lost.
std::int64_t TimerAfterFreeSafe(std::int64_t inTimer, std::int64_t inNow, std::int64_t inPeriod);

} // namespace SafeRules
