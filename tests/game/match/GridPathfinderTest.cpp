/*
 * Walks a character along the paths that GridPathfinder finds, on each map, from three spawn
 * points to the drills and vans. A path counts as good if the walker ends near its goal, whatever
 * happened at the corners between. The corners are logged only to explain a failure.
 */
#include "apps/scripted/GridPathfinder.h"
#include "engine/physics/CharacterController.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/interaction/TargetInteraction.h"
#include "game/match/respawn/PlayerRespawnPoint.h"

#include "tests/game/match/AllMaps.h"
#include "tests/game/match/Walker.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

#include <cstdio>

using engine::Vector3;

namespace
{

template <class Thing>
void AddPlaces(std::vector<Vector3>& outPlaces)
{
	for (const Thing* thing : engine::FindComponents<Thing>())
	{
		// The goal is the object that holds the interaction, not the thing's own origin. Each
		// Thing must have such a child.
		const auto* interaction = thing->template GetComponentInChildren<TargetInteraction>(true);
		outPlaces.push_back(interaction->Holder().Position());
	}
}

// Leaves out the height: (0, 0, 0) and (3, 5, 4) are 5 apart.
float FlatDistance(const Vector3& inA, const Vector3& inB)
{
	return engine::Distance({inA.X, 0.0f, inA.Z}, {inB.X, 0.0f, inB.Z});
}

} // namespace

class GridPathfinderTest : public testing::TestWithParam<std::string>
{
};

TEST_P(GridPathfinderTest, FindsPathsToAllObjectives)
{
	engine::Scenes::Load(GetParam());
	RunSeconds(0.2);
	std::vector<Vector3> places;
	AddPlaces<Drill>(places);
	AddPlaces<Van>(places);
	engine::FindComponent<SceneBlockersManager>()->Holder().SetActive(false); // the fences around the first spawn areas
	const auto points = engine::FindComponents<PlayerRespawnPoint>();
	// The first, the middle and the last point, for 24 of them numbers 0, 12 and 23, keep the
	// number of walks small. The list must not be empty.
	for (const PlayerRespawnPoint* point : {points.front(), points[points.size() / 2], points.back()})
	{
		const Vector3 start = point->Holder().Position();
		for (const Vector3& place : places)
		{
			engine::SceneObject& walker = MakeWalker(start);
			std::string log;
			GridPathfinder pathfinder;
			for (const Vector3& corner : pathfinder.Find(start, place))
			{
				// A missed corner doesn't end the walk; it gets a "!" in the log, and the next
				// corner is tried from wherever the walker stands.
				const bool isThere = WalkTo(walker, corner);
				char text[80];
				std::snprintf(text, sizeof(text), "(%.1f %.1f)%s ", corner.X, corner.Z, isThere ? "" : "!");
				log += text;
			}
			EXPECT_LT(FlatDistance(walker.Position(), place), 1.8f)
			    << "from " << start.X << " " << start.Z << " to " << place.X << " " << place.Z << ": " << log
			    << "ends at " << walker.Position().X << " " << walker.Position().Z;
			// Gone before the next walker is made at the same start, where the two could block
			// each other.
			walker.Destroy();
			RunSeconds(0.05);
		}
	}
}

INSTANTIATE_TEST_SUITE_P(Maps, GridPathfinderTest, testing::ValuesIn(AllMaps()),
                         [](const auto& inInfo) { return inInfo.param; });
