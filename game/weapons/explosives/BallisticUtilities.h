#pragma once

#include "engine/maths/Vector.h"

#include <vector>

// The way of thrown things.
namespace BallisticUtilities
{

// How fast to throw over that distance.
float GetSuggestedImpulse(float inDistance);
// Goes through the target. The speed is that along the straight line.
engine::Vector3 BallisticVelocity(const engine::Vector3& inFrom, const engine::Vector3& inTarget, float inSpeed);
engine::Vector3 GetPositionForGivenTime(const engine::Vector3& inStart, const engine::Vector3& inTarget, float inTime,
                                        float inSpeed);
// So many steps, then the end once more.
std::vector<engine::Vector3> GetPointsOnCurve(const engine::Vector3& inStart, const engine::Vector3& inTarget,
                                              float inCount, float inSpeed);

} // namespace BallisticUtilities
