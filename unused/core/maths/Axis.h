#pragma once

#include "engine/core/SceneObject.h"

namespace Math
{

enum class Axis
{
	X_Positive = 1,
	Y_Positive = 2,
	Z_Positive = 3,
	X_Negative = 4,
	Y_Negative = 5,
	Z_Negative = 6
};

// Returns that axis of the object as a direction in the world.
inline engine::Vector3 DirectionOf(const engine::SceneObject& inObject, Axis inAxis)
{
	switch (inAxis)
	{
	case Axis::X_Positive:
		return inObject.Right();
	case Axis::Y_Positive:
		return inObject.Up();
	case Axis::Z_Positive:
		return inObject.Forward();
	case Axis::X_Negative:
		return -inObject.Right();
	case Axis::Y_Negative:
		return -inObject.Up();
	case Axis::Z_Negative:
		return -inObject.Forward();
	}
	return engine::Vector3::Up();
}

} // namespace Math
