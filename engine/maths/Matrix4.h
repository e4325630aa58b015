#pragma once

#include "engine/maths/Quaternion.h"

#include <array>

namespace engine
{

// Column-major, as the GPU expects it. Transforms column vectors.
struct Matrix4
{
	std::array<float, 16> M = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

	static Matrix4 FromPose(const Vector3& inPosition, const Quaternion& inRotation, const Vector3& inScale);
	// Left-handed, depth -1..1.
	static Matrix4 Perspective(float inVerticalDegrees, float inAspect, float inNear, float inFar);
	static Matrix4 Orthographic(float inHalfHeight, float inAspect, float inNear, float inFar);

	Matrix4 operator*(const Matrix4& inOther) const;
	// Applies the translation, but no perspective division.
	Vector3 MultiplyPoint(const Vector3& inPoint) const;
	Vector3 MultiplyDirection(const Vector3& inDirection) const;
	Matrix4 Inverse() const;
};

} // namespace engine
