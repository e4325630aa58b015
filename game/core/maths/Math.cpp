#include "game/core/maths/Math.h"

#include "engine/core/SceneObject.h"
#include "engine/maths/Scalar.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Math
{

engine::Bounds GetBoundingBox(const engine::SceneObject& inTransform)
{
	const engine::Vector3 size = inTransform.LocalToWorld().MultiplyDirection(engine::Vector3::One());
	return {inTransform.Position(), engine::Vector3{std::abs(size.X), std::abs(size.Y), std::abs(size.Z)} * 0.5f};
}

bool IsNear(float inA, float inB, float inRange)
{
	return std::abs(inB - inA) <= inRange;
}

bool IsNear(const engine::Vector3& inA, const engine::Vector3& inB, float inRange)
{
	return (inB - inA).SquaredLength() <= inRange * inRange;
}

float NormalizeAndClampAngleDeg(float inAngle, engine::Vector2 inLimit)
{
	float angle = inAngle < -360.0f ? inAngle + 360.0f : inAngle;
	angle = angle > 360.0f ? angle - 360.0f : angle;
	const bool isLimited = !(inLimit == engine::Vector2());
	return isLimited ? std::max(inLimit.X, std::min(angle, inLimit.Y)) : angle;
}

float GetAngle(const engine::Vector3& inFrom, const engine::Vector3& inTo)
{
	const float angle = engine::Angle(inFrom, inTo) * engine::DEGREES_TO_RADIANS;
	return Cross(inFrom, inTo).Y > 0.0f ? 2.0f * std::numbers::pi_v<float> - angle : angle;
}

} // namespace Math
