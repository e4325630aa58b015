#include "game/match/bots/Position.h"
#include "engine/core/SceneObject.h"

#include <gtest/gtest.h>

using engine::Vector3;

namespace
{

// Where a bot aims after it has watched the target go from 10 m on, step by step.
float AimAfter(const std::vector<float>& inSteps)
{
	engine::SceneObject& target = engine::SceneObject::Create("Target");
	Position aim(target);
	aim.UseAimLatency = true;
	float x = 10.0f;
	for (const float step : inSteps)
	{
		target.SetPosition({x, 0.0f, 0.0f});
		aim.Set(&target, false);
		x += step;
	}
	return aim.AimPoint().X;
}

} // namespace

TEST(PositionTest, AimLagsBehindWhoeverDodges)
{
	EXPECT_NEAR(AimAfter(std::vector<float>(10, 0.0f)), 10.0f, 1e-4f) << "who stands is hit";
	// Ten places from 10 to 14.5 m; their middle is at 12.25 m.
	EXPECT_NEAR(AimAfter(std::vector<float>(10, 0.5f)), 12.25f + 0.6f * 2.25f, 1e-3f);
	EXPECT_NEAR(AimAfter({0.5f, -0.5f, 0.5f, -0.5f, 0.5f, -0.5f, 0.5f, -0.5f}), 10.25f + 0.3f * 0.25f, 1e-3f);
	EXPECT_NEAR(AimAfter({0.5f}), 10.0f, 1e-4f) << "the first shot goes where the target is";
	Position::LatencyPermittedForBots = false;
	EXPECT_NEAR(AimAfter(std::vector<float>(10, 0.5f)), 14.5f, 1e-4f);
}

TEST(PositionTest, FollowsWhatItIsBoundTo)
{
	engine::SceneObject& target = engine::SceneObject::Create("Target");
	const Position bound(target, {0.0f, 1.0f, 0.0f});
	target.SetPosition({3.0f, 0.0f, 0.0f});
	EXPECT_EQ(bound.AimPoint(), Vector3(3.0f, 1.0f, 0.0f));
	Position copy;
	copy.Set(bound);
	EXPECT_FALSE(copy == bound);
	target.SetPosition({});
	EXPECT_EQ(copy.AimPoint(), Vector3(3.0f, 1.0f, 0.0f));
}
