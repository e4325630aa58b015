#include "game/weapons/explosives/BallisticUtilities.h"

#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>

using engine::Vector3;

namespace
{

// A finer curve is never needed, and the count may come from outside.
constexpr float MAX_POINTS = 1000.0f;

Vector3 Fall(float inTime)
{
	return engine::PhysicsWorld::GRAVITY * (0.5f * inTime * inTime);
}

} // namespace

float BallisticUtilities::GetSuggestedImpulse(float inDistance)
{
	return engine::Lerp(2.0f, 8.0f, engine::Clamp01(inDistance / 5.0f));
}

Vector3 BallisticUtilities::BallisticVelocity(const Vector3& inFrom, const Vector3& inTarget, float inSpeed)
{
	const Vector3 way = inTarget - inFrom;
	const float time = way.Length() / inSpeed;
	// Avoids a division by 0 if the target is at the start.
	return time != 0.0f ? (way - Fall(time)) / time : Vector3::Zero();
}

Vector3 BallisticUtilities::GetPositionForGivenTime(const Vector3& inStart, const Vector3& inTarget, float inTime,
                                                    float inSpeed)
{
	return inStart + BallisticVelocity(inStart, inTarget, inSpeed) * inTime + Fall(inTime);
}

std::vector<Vector3> BallisticUtilities::GetPointsOnCurve(const Vector3& inStart, const Vector3& inTarget,
                                                          float inCount, float inSpeed)
{
	std::vector<Vector3> points;
	const float duration = engine::Distance(inTarget, inStart) / inSpeed;
	const float step = duration / std::clamp(inCount, 1.0f, MAX_POINTS);
	for (double time = 0.0; step > 0.0f && time <= duration; time += step)
	{
		points.push_back(GetPositionForGivenTime(inStart, inTarget, static_cast<float>(time), inSpeed));
	}
	points.push_back(GetPositionForGivenTime(inStart, inTarget, duration, inSpeed));
	return points;
}
