#include "game/ai/nodes/objectives/AIUtils.h"

#include <gtest/gtest.h>

#include <limits>

TEST(AIMathUtilsTest, MapsRangesAndFindsTheNearestPoint)
{
	EXPECT_FLOAT_EQ(AIMathUtils::MapRange2Range(15.0f, 10.0f, 20.0f, 1.0f, 0.0f), 0.5f);
	EXPECT_FLOAT_EQ(AIMathUtils::MapRange2Range(30.0f, 10.0f, 20.0f, 0.0f, 4.0f), 8.0f)
	    << "extrapolates beyond the range";
	const engine::Vector3 me(1.0f, 0.0f, 1.0f);
	EXPECT_FLOAT_EQ(AIMathUtils::GetSquaredDistanceFromClosestPoints(me, {{9.0f, 0.0f, 1.0f}, {1.0f, 2.0f, 1.0f}}),
	                4.0f);
	EXPECT_EQ(AIMathUtils::GetSquaredDistanceFromClosestPoints(me, {}), std::numeric_limits<float>::max());
}
