/*
 * Searches the map named in HEIST_SEARCH_MAP twice, with the drills finished and with them still
 * in place, and fails if the report isn't empty. Go must come before Throw, which starts from the
 * places reached, and Faults comes last to cover both.
 */
#include "tests/game/match/search/MapSearch.h"
#include "tests/game/match/HeistScene.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

// For makers of maps: see tools/search-map.
class MapSearchTest : public HeistScene, public testing::WithParamInterface<MapSearch::Vaults>
{
};

TEST_P(MapSearchTest, MapHasNoFaults)
{
	constexpr float EVERY = 0.5f; // metres
	constexpr long MAX_STEPS = 150'000'000;
	constexpr int THROWS = 8000;
	const char* map = std::getenv("HEIST_SEARCH_MAP");
	if (map == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_SEARCH_MAP";
	}
	const bool isOpen = GetParam() == MapSearch::Vaults::Open;
	const std::string title = std::string(map) + (isOpen ? ", vaults open" : ", vaults closed");
	MapSearch search(map, GetParam());
	// Running out of steps doesn't fail the test. It only adds a remark to the output, and the
	// places found so far are still judged.
	const bool hasEnded = search.Go(EVERY, MAX_STEPS);
	std::printf("%s: %zu places reached%s\n", title.c_str(), search.Places().All().size(),
	            hasEnded ? "" : ", and there are more");
	std::fflush(stdout); // the throws take a while
	search.Throw(THROWS);
	const std::string faults = search.Faults();
	std::printf("%s: %s\n", title.c_str(), faults.empty() ? "nothing is wrong" : ("\n" + faults).c_str());
	if (!faults.empty())
	{
		FAIL();
	}
}

INSTANTIATE_TEST_SUITE_P(, MapSearchTest, testing::Values(MapSearch::Vaults::Open, MapSearch::Vaults::BeingDrilled),
                         [](const auto& inInfo) {
	                         // Without these names, GoogleTest would number the two cases 0 and 1.
	                         return inInfo.param == MapSearch::Vaults::Open ? "VaultsOpen" : "VaultsBeingDrilled";
                         });
