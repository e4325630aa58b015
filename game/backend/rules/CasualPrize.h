#pragma once

#include <cstdint>

// What a week's quick matches bring: the backend gives it, and the menu promises it.
namespace CasualPrize
{

constexpr int VICTORIES = 10;
constexpr int SAFE_ID = 3;

// Whether this week's is taken, by the week whose prize the player took last. That may lie ahead, because the host has
// put his clock back: by hours, which must bring no second prize, or by so much that the next one would be long in
// coming.
constexpr bool IsTaken(std::int64_t inLastTaken, std::int64_t inWeek)
{
	return inLastTaken == inWeek || inLastTaken == inWeek + 1;
}

} // namespace CasualPrize
