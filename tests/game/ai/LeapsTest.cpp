// Path costs near enemies, and windows on the path.

#include "tests/game/ai/LeapsTest.h"
#include "game/ai/paths/SoldierABPath.h"
#include "game/characters/health/ObjectStatus.h"

using engine::SceneObject;
using engine::Vector3;

TEST_F(LeapsTest, PathsCostMoreNearAnEnemyAndAcrossTheirSight)
{
	const auto cost = [&](const Vector3& inFrom, const Vector3& inTo, bool inCountsDistance = false) {
		const SoldierABPath way(1, {0.0f, 0.0f, -10.0f}, {0.0f, 0.0f, 10.0f}, {&MindOf(*m_Enemy)}, 8.0f,
		                        inCountsDistance);
		return way.PostProcessCost(inFrom, inTo, 1000);
	};
	m_Enemy->SetPosition({5.0f, 0.0f, 0.0f}); // looks along the path
	const auto onHisSide = cost({2.0f, 0.0f, -1.0f}, {2.0f, 0.0f, 0.0f});
	EXPECT_NEAR(onHisSide, 1200, 2);
	EXPECT_EQ(cost({-2.0f, 0.0f, -1.0f}, {-2.0f, 0.0f, 0.0f}), 0U) << "on the other side of the path";
	EXPECT_GT(cost({7.0f, 0.0f, 2.0f}, {7.0f, 0.0f, 3.0f}), 2 * onHisSide) << "across the enemy's line of sight";
	EXPECT_GT(cost({2.0f, 0.0f, -1.0f}, {2.0f, 0.0f, 0.0f}, true), 10 * onHisSide) << "close to the enemy";
	EXPECT_GT(cost({2.0f, 0.0f, 0.0f}, {1.0f, 0.0f, 0.0f}), cost({1.0f, 0.0f, -1.0f}, {1.0f, 0.0f, 0.0f}))
	    << "directly away from the enemy, in the line of fire";

	const SoldierABPath way(1, {0.0f, 0.0f, -10.0f}, {0.0f, 0.0f, 10.0f}, {&MindOf(*m_Enemy)}, 8.0f, true);
	m_Enemy->Destroy();
	Run(0.1);
	EXPECT_EQ(way.PostProcessCost({2.0f, 0.0f, -1.0f}, {2.0f, 0.0f, 0.0f}, 1000), 0U) << "the enemy has left the match";
}

TEST_F(LeapsTest, GuardBreaksTheWindowOnItsPath)
{
	const auto& window = *Put("Window", {0.0f, 0.0f, -4.0f}).GetComponent<ObjectStatus>();
	Run(0.2);
	EXPECT_FALSE(window.IsDeath());
	const BehaviorNode errand;
	Resources().MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, -8.0f), &errand);
	EXPECT_TRUE(RunUntil([&] { return window.IsDeath(); }, 20.0)) << m_Leaper->Position().Z;
}
