#pragma once

// What a week's quick matches bring: the backend gives it, and the menu promises it.
namespace CasualPrize
{

constexpr int VICTORIES = 10;
constexpr int SAFE_ID = 3;

} // namespace CasualPrize
