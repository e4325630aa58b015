#pragma once

#include <optional>
#include <vector>

// What an item's next level costs. One row of numbers serves all rarities: a rarer item begins further up on it.
namespace LevelCosts
{

// None when items of a rarity that begins there have no such level.
std::optional<int> Cards(const std::vector<int>& inCosts, int inStartLevel, int inLevel);
std::optional<int> Cash(const std::vector<int>& inCosts, int inStartLevel, int inLevel);

} // namespace LevelCosts
