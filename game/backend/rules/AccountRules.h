#pragma once

#include <cstdint>

// Rules for accounts that the backend enforces and clients know.
namespace AccountRules
{

constexpr int MIN_NAME_LENGTH = 3;
constexpr int MAX_FRIENDS = 100;
constexpr int INFAMY_POINTS_OF_ITEM = 3; // price of an item on the infamy track

// Win streak: whether a ranked victory brings an additional star.
constexpr bool IsInWinStreak(std::int64_t inVictoriesInARow, std::int64_t inRankId)
{
	return inVictoriesInARow >= 4 && inRankId < 7;
}

} // namespace AccountRules
