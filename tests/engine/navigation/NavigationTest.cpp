#include "engine/navigation/Navigation.h"
#include "engine/core/Fields.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationGeometry.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSeeker.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;

namespace
{

void AddBlock(const Vector3& inCenter, const Vector3& inSize)
{
	SceneObject& block = SceneObject::Create("Block");
	block.SetPosition(inCenter);
	block.AddComponent<BoxCollider>().SetSize(inSize);
}

void BuildMesh()
{
	const CollisionMesh ground = CollectNavigationGeometry(-1, [](const Collider&) { return true; });
	Navigation::SetMesh(NavigationMesh::Build(ground, {}));
	ASSERT_NE(Navigation::Mesh(), nullptr);
}

std::shared_ptr<NavigationPath> Search(const Vector3& inFrom, const Vector3& inTo, int inOwner = 1)
{
	const auto path = std::make_shared<NavigationPath>(inOwner, inFrom, inTo);
	FindPath(*Navigation::Mesh(), {}, *path);
	return path;
}

// A square of 20 metres, divided by a wall with a gap of two metres at its east end.
void AddCourt()
{
	AddBlock({0, -0.5f, 0}, {20, 1, 20});
	AddBlock({-1, 1.5f, 0}, {18, 3, 0.4f});
	AddBlock({-5, 1.5f, -6}, {3, 3, 3}); // hollow, with an unreachable roof
}

TEST(NavigationPaths, PathLeadsAroundAWallAndCostsItsLength)
{
	AddCourt();
	BuildMesh();
	const auto path = Search({-4, 0, -3}, {-4, 0, 3});
	ASSERT_FALSE(path->HasError);
	ASSERT_GE(path->Points.size(), 3u);
	EXPECT_NEAR(Distance(path->Points.front(), {-4, 0, -3}), 0.0f, 0.1f);
	EXPECT_NEAR(Distance(path->Points.back(), {-4, 0, 3}), 0.0f, 0.1f);
	float length = 0.0f;
	for (std::size_t i = 1; i < path->Points.size(); ++i)
	{
		length += Distance(path->Points[i - 1], path->Points[i]);
		// Around the wall's end, at the agent's radius from it.
		const Vector3 middle = (path->Points[i - 1] + path->Points[i]) * 0.5f;
		EXPECT_TRUE(std::abs(middle.Z) > 0.4f || middle.X > 8.3f) << middle.X << " " << middle.Z;
	}
	EXPECT_NEAR(path->Cost, length * 1000.0f, 2.0f);
	EXPECT_NEAR(length, 26.3f, 0.6f);

	const auto straight = Search({2, 0, -3}, {8, 0, -8});
	EXPECT_EQ(straight->Points.size(), 2u);
}

TEST(NavigationPaths, AgentFollowsItsPathAroundAWall)
{
	AddCourt();
	BuildMesh();
	SceneObject& walker = SceneObject::Create("Walker");
	walker.SetPosition({-4, 0, -3});
	auto& agent = walker.AddComponent<NavigationAgent>();
	EXPECT_EQ(agent.RemainingDistance(), 0.0f);
	std::shared_ptr<NavigationPath> path;
	EXPECT_FALSE(agent.CalculatePath({-4, 0, 30}, path)) << "outside the level";
	agent.SetDestination({-4, 0, 3});
	EXPECT_NEAR(agent.RemainingDistance(), 26.3f, 0.6f);
	RunSeconds(2);
	EXPECT_NEAR(agent.Velocity().Length(), 2.0f, 0.01f);
	EXPECT_NEAR(agent.RemainingDistance(), 22.3f, 0.6f);
	RunSeconds(14);
	EXPECT_NEAR(Distance(walker.Position(), {-4, 0, 3}), 0.0f, 0.1f);
	EXPECT_EQ(agent.Velocity(), Vector3::Zero());
}

TEST(NavigationPaths, PathEndsOnlyOnReachableGround)
{
	AddCourt();
	AddBlock({40, -0.5f, 0}, {4, 1, 4}); // an unconnected island
	BuildMesh();
	for (const Vector3& place : {Vector3{-5, 0, -6}, Vector3{-5, 3, -6}, Vector3{40, 0, 0}})
	{
		const auto path = Search({4, 0, -3}, place);
		EXPECT_TRUE(path->HasError || Distance(path->Points.back(), place) > 1.5f) << place.X << " " << place.Y;
	}
}

class Toll final : public NavigationLink
{
public:
	float GetConnectionCostMultiplier(int inOwner) override { return inOwner == 1 ? 1.0f : 50000.0f; }
};
const Registration<Toll> TOLL("Toll");

TEST(NavigationPaths, PathUsesALinkIfThatIsCheaper)
{
	AddCourt();
	BuildMesh();
	SceneObject& start = SceneObject::Create("Start");
	start.SetPosition({-4, 0, -0.9f});
	SceneObject& end = SceneObject::Create("End");
	end.SetPosition({-4, 0, 0.9f});
	start.SetActive(false);
	Toll& toll = start.AddComponent<Toll>();
	toll.SetEnd(&end);
	toll.SetOneWay(true);
	start.SetActive(true);

	const auto over = Search({-4, 0, -3}, {-4, 0, 3});
	ASSERT_EQ(over->Links.size(), 1u);
	EXPECT_EQ(over->Links.front(), &toll);
	EXPECT_NEAR(over->Cost, 6000.0f, 100.0f);
	EXPECT_EQ(Search({-4, 0, 3}, {-4, 0, -3})->Links.size(), 0u) << "against the direction of the link";
	EXPECT_EQ(Search({-4, 0, -3}, {-4, 0, 3}, 2)->Links.size(), 0u) << "too expensive for the second agent";
	start.SetActive(false);
	EXPECT_EQ(Search({-4, 0, -3}, {-4, 0, 3})->Links.size(), 0u);
}

TEST(NavigationPaths, OneWayLinkLeadsDownFromALedgeButNotUp)
{
	AddCourt();
	AddBlock({6, 1.5f, -6}, {4, 3, 4});
	BuildMesh();
	SceneObject& edge = SceneObject::Create("Edge");
	edge.SetPosition({6, 3, -4.6f});
	SceneObject& ground = SceneObject::Create("Ground");
	ground.SetPosition({6, 0, -3});
	edge.SetActive(false);
	auto& drop = edge.AddComponent<NavigationLink>();
	drop.SetEnd(&ground);
	drop.SetOneWay(true);
	edge.SetActive(true);

	const Vector3 ledge{6, 3, -6};
	const auto down = Search(ledge, {2, 0, -3});
	EXPECT_FALSE(down->HasError);
	EXPECT_EQ(down->Links.size(), 1u);
	const auto up = Search({2, 0, -3}, ledge);
	EXPECT_TRUE(up->HasError || Distance(up->Points.back(), ledge) > 1.5f);
	drop.SetOneWay(false);
	drop.Apply(true);
	EXPECT_FALSE(Search({2, 0, -3}, ledge)->HasError);
}

TEST(PathSeekers, PathIsDeliveredLaterAndOneAtATime)
{
	AddCourt();
	BuildMesh();
	PathSeeker& seeker = SceneObject::Create("Seeker").AddComponent<PathSeeker>();
	int answers = 0;
	const auto answer = [&](const std::shared_ptr<NavigationPath>& inPath) {
		++answers;
		EXPECT_FALSE(inPath->HasError);
		if (answers == 1)
		{
			EXPECT_TRUE(seeker.StartPath(std::make_shared<NavigationPath>(1, Vector3{2, 0, 2}, Vector3{5, 0, 5})));
		}
	};
	EXPECT_TRUE(seeker.StartPath(std::make_shared<NavigationPath>(1, Vector3{2, 0, 2}, Vector3{5, 0, 5}), answer));
	EXPECT_FALSE(seeker.StartPath(std::make_shared<NavigationPath>(1, Vector3{2, 0, 2}, Vector3{5, 0, 5})));
	EXPECT_EQ(answers, 0);
	RunFrame();
	EXPECT_EQ(answers, 1);
	EXPECT_FALSE(seeker.IsDone());
	seeker.Abort();
	RunFrame();
	EXPECT_TRUE(seeker.StartPath(std::make_shared<NavigationPath>(1, Vector3{2, 0, 2}, Vector3{5, 0, 5}), answer));
	RunFrame();
	EXPECT_EQ(answers, 2);
}

} // namespace
