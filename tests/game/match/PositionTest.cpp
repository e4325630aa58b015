/*
 * Checks where a bot aims: how far the aim lags behind a moving target, when it jumps there at
 * once, and what remains when the target is gone. The tests show a Position one target place per
 * call of Set and then read the aim, so earlier calls influence the expected values.
 */
#include "game/match/bots/Position.h"
#include "engine/core/SceneObject.h"

#include <gtest/gtest.h>

using engine::Vector3;

namespace
{

// Where a bot aims after watching a target that starts at 10 m and moves by these steps.
float AimAfter(const std::vector<float>& inSteps)
{
	engine::SceneObject& target = engine::SceneObject::Create("Target");
	Position aim(target);
	aim.UseAimLatency = true;
	float x = 10.0f;
	for (const float step : inSteps)
	{
		// The place is shown before the step is added, so the last step has no effect: {0.5f}
		// shows 10 m alone, and ten steps of 0.5 end at 14.5 m.
		target.SetPosition({x, 0.0f, 0.0f});
		aim.Set(&target, false);
		x += step;
	}
	return aim.AimPoint().X;
}

} // namespace

TEST(PositionTest, AimLagsBehindMovingTargets)
{
	EXPECT_NEAR(AimAfter(std::vector<float>(10, 0.0f)), 10.0f, 1e-4f) << "standing targets are hit";
	// Ten positions from 10 to 14.5 m, 12.25 m on average.
	EXPECT_NEAR(AimAfter(std::vector<float>(10, 0.5f)), 12.25f + 0.6f * 2.25f, 1e-3f);
	// The places alternate between 10 and 10.5 m. The last lies 0.25 m beyond the mean, and 0.3 of
	// that is expected, against 0.6 for steady motion.
	EXPECT_NEAR(AimAfter({0.5f, -0.5f, 0.5f, -0.5f, 0.5f, -0.5f, 0.5f, -0.5f}), 10.25f + 0.3f * 0.25f, 1e-3f);
	EXPECT_NEAR(AimAfter({0.5f}), 10.0f, 1e-4f) << "the first shot has no lag";
	Position::LatencyPermittedForBots = false;
	EXPECT_NEAR(AimAfter(std::vector<float>(10, 0.5f)), 14.5f, 1e-4f);
}

TEST(PositionTest, NewTargetIsAimedAtImmediately)
{
	engine::SceneObject& first = engine::SceneObject::Create("First");
	engine::SceneObject& second = engine::SceneObject::Create("Second");
	first.SetPosition({10.0f, 1.0f, 0.0f});
	second.SetPosition({0.0f, 1.0f, 20.0f});
	Position aim(first);
	aim.UseAimLatency = true;
	const auto watch = [&aim](engine::SceneObject* inTarget) {
		for (int i = 0; i < 20; ++i)
		{
			aim.Set(inTarget, false);
		}
	};
	watch(&first);
	aim.Set(&second, false);
	EXPECT_EQ(aim.AimPoint(), second.Position());
	watch(&second);
	second.SetPosition({-300.0f, 1.0f, 20.0f});
	aim.Set(&second, false);
	EXPECT_EQ(aim.AimPoint(), second.Position()) << "the target has respawned elsewhere";

	aim.Set(nullptr, false);
	EXPECT_EQ(aim.AimPoint(), second.Position()) << "the target is out of sight";
	watch(&first);
	// Copied while the object still exists, because the comparison comes after its destruction.
	const Vector3 last = first.Position();
	first.Destroy();
	watch(nullptr);
	EXPECT_EQ(aim.AimPoint(), last) << "the target was destroyed";
	const Vector3 window{5.0f, 2.0f, 5.0f};
	aim.Set(window);
	watch(nullptr);
	EXPECT_EQ(aim.AimPoint(), window) << "positions without an object are valid targets";
}

TEST(PositionTest, BoundPositionFollowsItsObject)
{
	engine::SceneObject& target = engine::SceneObject::Create("Target");
	const Position bound(target, {0.0f, 1.0f, 0.0f});
	target.SetPosition({3.0f, 0.0f, 0.0f});
	EXPECT_EQ(bound.AimPoint(), Vector3(3.0f, 1.0f, 0.0f));
	Position copy;
	copy.Set(bound);
	// The copy holds the resolved point instead of the binding, so the two differ even while they
	// aim at the same place.
	EXPECT_FALSE(copy == bound);
	target.SetPosition({});
	EXPECT_EQ(copy.AimPoint(), Vector3(3.0f, 1.0f, 0.0f));
}
