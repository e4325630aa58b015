#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

namespace engine
{
class SceneObject;
}

class BasicBrain;

// Result of a range search: a brain and its distance from the place of the search. The distance is cached for half a
// second.
class DistanceInfo
{
public:
	DistanceInfo(BasicBrain& inBrain, const engine::SceneObject& inTarget, float inDistance2);
	DistanceInfo(BasicBrain& inBrain, const engine::Vector3& inTarget, float inDistance2);

	BasicBrain* Brain() const { return m_Brain.Get(); }
	float Distance2();
	float Distance();

private:
	engine::Ref<BasicBrain> m_Brain;
	engine::Ref<const engine::SceneObject> m_Target; // null: the position is fixed
	engine::Vector3 m_TargetPosition;
	float m_Distance2;
	double m_ValidUntil; // game time
};
