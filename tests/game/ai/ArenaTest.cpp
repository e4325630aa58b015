// Covers and railings in a small test level.

#include "engine/animation/Animator.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/cover/CoverManager.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/paths/AnimatorLink.h"
#include "game/ai/paths/LevelNavigation.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

#include "tests/game/ai/GuardTest.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using engine::SceneObject;
using engine::Vector3;

TEST_F(ArenaTest, BothEndsOfATallWallAreCovers)
{
	Run(0.1);
	// At each end there is a cover on either side of the wall.
	const auto hasCoverAt = [](float inX, float inZ) {
		const auto covers = engine::FindComponents<GroundCover>();
		return std::any_of(covers.begin(), covers.end(), [&](const GroundCover* inCover) {
			const Vector3 way = inCover->Position() - Vector3(inX, 0.0f, inZ);
			return std::abs(way.X) < 0.7f && std::abs(way.Z) < 0.6f;
		});
	};
	for (const float z : {-1.7f, 1.7f})
	{
		EXPECT_TRUE(hasCoverAt(11.4f, z)) << "west, " << z;
		EXPECT_TRUE(hasCoverAt(12.6f, z)) << "east, " << z;
	}
}

TEST_F(GuardTest, VaultsARailingOnItsPath)
{
	// From end to end of the yard: there is no way round it.
	SceneObject& railing = SceneObject::Create("Railing");
	railing.SetPosition({0.0f, 0.5f, -10.0f});
	railing.AddComponent<engine::BoxCollider>().SetSize({70.0f, 1.0f, 0.1f});
	engine::Template::Load("Level/VaultLink").Instantiate(Vector3(0.0f, 0.05f, -10.85f), {});
	SceneObject::Create("Ways").AddComponent<LevelNavigation>();
	Run(0.5);
	const BehaviorNode errand;
	Resources().MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, -16.0f), &errand);
	EXPECT_TRUE(RunUntil([&] { return m_Body->Position().Z < -15.0f; }, 20.0)) << m_Body->Position().Z;
	Resources().MovePosition.TryToSetResourceTo(Vector3(0.0f, 0.0f, -4.0f), &errand);
	ASSERT_TRUE(RunUntil([&] { return Memory().Script.IsBarAnimationRunning; }, 20.0));
	AIUtils::MoveToStop(Memory(), errand, 0.7f);
	Run(6.0);
	EXPECT_GT(m_Body->Position().Z, -10.0f) << "it doesn't climb back";

	// Clients only receive the position, and derive the animation from it.
	EXPECT_EQ(BarAnimationLink::GetVaultObstacleAt({0.0f, 0.05f, -10.6f}), 0) << "standing in front of it";
	auto& animator = *m_Body->GetComponentInChildren<engine::Animator>();
	animator.SetInteger("Obstacle", BarAnimationLink::GetVaultObstacleAt({0.0f, 0.05f, -10.2f}));
	Run(0.2);
	EXPECT_EQ(animator.CurrentState(0).FullPathHash, EnemyDefs::StatesID::ID_OBSTACLE_1);
}
