/*
 * Finds the chosen map in the list of maps and picks the next one from a round counter, which it
 * stores for later calls.
 */
#include "game/defs/match/GameMode.h"

#include "engine/core/Random.h"
#include "game/defs/match/MapNames.h"

#include <algorithm>

namespace GameDefs
{

int GameMode::MapNameIndex()
{
	const auto& maps = MAP_NAMES;
	const auto found = std::find(maps.begin(), maps.end(), s_LevelToLoad);
	return found != maps.end() ? static_cast<int>(found - maps.begin()) : -1;
}

std::string GameMode::NextLevelToLoad(int inRoundCounter, bool inIsNextInLine)
{
	const int count = static_cast<int>(MAP_NAMES.size());
	// The counter comes from outside and may be negative.
	s_RoundCounter = inIsNextInLine ? std::max(inRoundCounter, 0) : engine::Random::Range(0, 2 * count);
	// Integer division pairs the rounds: with 3 maps, counters 4 and 5 give index 2, and 6 wraps
	// to 0.
	return std::string(MAP_NAMES[static_cast<std::size_t>(s_RoundCounter / 2 % count)]);
}

} // namespace GameDefs
