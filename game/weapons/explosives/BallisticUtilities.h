#pragma once

#include "engine/maths/Vector.h"

#include <vector>

// Ballistic trajectories of thrown objects.
namespace BallisticUtilities
{

// Returns the throwing speed for a distance.
float GetSuggestedImpulse(float inDistance);
// Returns the launch velocity of a trajectory through the target. `inSpeed` is the average speed along the straight
// line.
engine::Vector3 BallisticVelocity(const engine::Vector3& inFrom, const engine::Vector3& inTarget, float inSpeed);
engine::Vector3 GetPositionForGivenTime(const engine::Vector3& inStart, const engine::Vector3& inTarget, float inTime,
                                        float inSpeed);
// Returns the points of `inCount` steps, and then the end point once more.
std::vector<engine::Vector3> GetPointsOnCurve(const engine::Vector3& inStart, const engine::Vector3& inTarget,
                                              float inCount, float inSpeed);

} // namespace BallisticUtilities
