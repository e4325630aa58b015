#pragma once

#include <cstdint>

// Weekly reward for casual victories. The backend grants it, and the menu shows it.
namespace CasualPrize
{

constexpr int VICTORIES = 10;
constexpr int SAFE_ID = 3;

// Whether this week's reward is claimed. inLastTaken is the week of the last claimed reward. It may lie ahead if the
// host's clock was set back. One week ahead counts as claimed, so that a few hours give no second reward. More than
// that does not, or the next reward would take too long.
constexpr bool IsTaken(std::int64_t inLastTaken, std::int64_t inWeek)
{
	return inLastTaken == inWeek || inLastTaken == inWeek + 1;
}

} // namespace CasualPrize
