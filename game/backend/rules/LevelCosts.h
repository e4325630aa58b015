#pragma once

#include <optional>
#include <vector>

// Costs of an item's next level. One list of numbers serves all rarities.
namespace LevelCosts
{

// Return nullopt if items of that rarity have no such level. inStartLevel is the level at which the rarity starts.
std::optional<int> Cards(const std::vector<int>& inCosts, int inStartLevel, int inLevel);
std::optional<int> Cash(const std::vector<int>& inCosts, int inStartLevel, int inLevel);

} // namespace LevelCosts
