#pragma once

#include "engine/maths/Vector.h"

#include <vector>

class HumanMemory;

// Helpers for throwing grenades and other objects.
namespace AIThrowableHelper
{

// Returns false until a grenade that the character has thrown must have gone off.
bool CanMoveFastAfterThrowingObject(const HumanMemory& inHumanMemory);

// Returns points of the trajectory at equal time steps. An impulse below 0 selects the usual one for that distance.
std::vector<engine::Vector3> GetThrowableTrajectoryPairsByBallisticVelocity(const engine::Vector3& inOrigin,
                                                                            const engine::Vector3& inTarget,
                                                                            int inSegmentCount,
                                                                            float inSuggestedImpulse);
// Whether the trajectory hits a wall of the level. Ignores the first two segments, which are close to the hand.
bool DoesThrowableTrajectoryCollide(const engine::Vector3& inOrigin, const engine::Vector3& inTarget,
                                    int inSegmentCount, float inSuggestedImpulse);

} // namespace AIThrowableHelper
