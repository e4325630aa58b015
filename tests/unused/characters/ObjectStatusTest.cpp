#include "game/characters/health/ObjectStatus.h"
#include "engine/core/SceneObject.h"
#include "unused/characters/animation/AnimatorForceUpdate.h"

#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST(AnimatorForceUpdateTest, RestartForcesAnimationUpdatesWhileCulled)
{
	using Culling = engine::Animator::CullingMode;
	auto& status = SceneObject::Create("Thing").AddComponent<ObjectStatusWrapper>();
	SceneObject& body = SceneObject::Create("Body", &status.Holder());
	auto& animator = body.AddComponent<engine::Animator>();
	animator.SetCulling(Culling::CullAll);
	body.AddComponent<AnimatorForceUpdate>();
	RunFrame();
	const auto watch = [&] {
		int frames = 0;
		for (int i = 0; i < 15; ++i)
		{
			RunFrame();
			frames += animator.Culling() == Culling::AlwaysAnimate;
		}
		return frames;
	};
	EXPECT_EQ(watch(), 0);
	status.Restart();
	status.Restart();
	EXPECT_EQ(watch(), 3);
	EXPECT_EQ(animator.Culling(), Culling::CullAll);
}
