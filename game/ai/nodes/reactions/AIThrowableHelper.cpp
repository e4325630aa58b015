#include "game/ai/nodes/reactions/AIThrowableHelper.h"

#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/core/scene/Physics.h"
#include "game/weapons/explosives/BallisticUtilities.h"

using engine::Vector3;

bool AIThrowableHelper::CanMoveFastAfterThrowingObject(const HumanMemory& inHumanMemory)
{
	// A time stamp that isn't set is negative, so it has always passed.
	return inHumanMemory.HumanResources == nullptr ||
	       engine::Time::Now() > inHumanMemory.HumanResources->MoveSlowAfterThrowingGrenadeUntilTimestamp.GetValue();
}

std::vector<Vector3> AIThrowableHelper::GetThrowableTrajectoryPairsByBallisticVelocity(const Vector3& inOrigin,
                                                                                       const Vector3& inTarget,
                                                                                       int inSegmentCount,
                                                                                       float inSuggestedImpulse)
{
	const float impulse = inSuggestedImpulse >= 0.0f
	                          ? inSuggestedImpulse
	                          : BallisticUtilities::GetSuggestedImpulse(engine::Distance(inOrigin, inTarget));
	return BallisticUtilities::GetPointsOnCurve(inOrigin, inTarget, static_cast<float>(inSegmentCount), impulse);
}

bool AIThrowableHelper::DoesThrowableTrajectoryCollide(const Vector3& inOrigin, const Vector3& inTarget,
                                                       int inSegmentCount, float inSuggestedImpulse)
{
	constexpr int OBSTACLES = STATIC_SIGHT_LAYERS | Physics::Bit(Physics::Border); // also stops what is thrown
	const std::vector<Vector3> points =
	    GetThrowableTrajectoryPairsByBallisticVelocity(inOrigin, inTarget, inSegmentCount, inSuggestedImpulse);
	for (std::size_t i = 2; i + 1 < points.size(); ++i)
	{
		const Vector3 way = points[i + 1] - points[i];
		if (engine::PhysicsWorld::Raycast({points[i], way}, way.Length(), OBSTACLES))
		{
			return true;
		}
	}
	return false;
}
