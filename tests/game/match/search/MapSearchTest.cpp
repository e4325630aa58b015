#include "tests/game/match/search/MapSearch.h"
#include "tests/game/match/HeistScene.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

class MapSearchTest : public HeistScene
{
};

// For map makers. Started by tools/search-map.
TEST_F(MapSearchTest, MapHasNoFaults)
{
	constexpr float EVERY = 0.5f; // metres
	constexpr long MAX_STEPS = 150'000'000;
	constexpr int THROWS = 8000;
	const char* map = std::getenv("HEIST_SEARCH_MAP");
	if (map == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_SEARCH_MAP";
	}
	MapSearch search(map);
	const bool hasEnded = search.Go(EVERY, MAX_STEPS);
	std::printf("%s: %zu places reached%s\n", map, search.Places().All().size(),
	            hasEnded ? "" : ", and there are more");
	std::fflush(stdout); // the throws take a while
	search.Throw(THROWS);
	const std::string faults = search.Faults();
	std::printf("%s: %s\n", map, faults.empty() ? "nothing is wrong" : ("\n" + faults).c_str());
	if (!faults.empty())
	{
		FAIL();
	}
}
