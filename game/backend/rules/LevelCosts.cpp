#include "game/backend/rules/LevelCosts.h"

namespace
{

std::optional<int> CostAt(const std::vector<int>& inCosts, int inIndex, int inLevels)
{
	return inIndex >= 0 && inIndex < inLevels ? std::optional(inCosts[static_cast<std::size_t>(inIndex)])
	                                          : std::nullopt;
}

} // namespace

// All rarities cost the same number of cards, but rarer items have fewer levels.
std::optional<int> LevelCosts::Cards(const std::vector<int>& inCosts, int inStartLevel, int inLevel)
{
	return CostAt(inCosts, inLevel - 1, static_cast<int>(inCosts.size()) - inStartLevel + 1);
}

// The price in cash is that of a standard item of the same strength.
std::optional<int> LevelCosts::Cash(const std::vector<int>& inCosts, int inStartLevel, int inLevel)
{
	return inLevel < 1 ? std::nullopt : CostAt(inCosts, inLevel + inStartLevel - 2, static_cast<int>(inCosts.size()));
}
