#pragma once

#include "engine/maths/Vector.h"

#include <vector>

class HumanMemory;

// What nodes ask about throws.
namespace AIThrowableHelper
{

// Whoever has thrown something walks slowly for a while.
bool CanMoveFastAfterThrowingObject(const HumanMemory& inHumanMemory);

// At equal steps of time. An impulse below 0 takes the usual one for that distance.
std::vector<engine::Vector3> GetThrowableTrajectoryPairsByBallisticVelocity(const engine::Vector3& inOrigin,
                                                                            const engine::Vector3& inTarget,
                                                                            int inSegmentCount,
                                                                            float inSuggestedImpulse);
// With a level's walls, beyond the first two segments, which lie at the hand.
bool DoesThrowableTrajectoryCollide(const engine::Vector3& inOrigin, const engine::Vector3& inTarget,
                                    int inSegmentCount, float inSuggestedImpulse);

} // namespace AIThrowableHelper
