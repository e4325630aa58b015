#pragma once

#include "engine/maths/Vector.h"

namespace engine
{

// A rotation. Angles are in degrees; Euler angles rotate about z first, then x, then y.
struct Quaternion
{
	float X = 0.0f;
	float Y = 0.0f;
	float Z = 0.0f;
	float W = 1.0f;

	static constexpr Quaternion Identity() { return {}; }
	static Quaternion FromEuler(const Vector3& inDegrees);
	static Quaternion FromEuler(float inX, float inY, float inZ) { return FromEuler({inX, inY, inZ}); }
	static Quaternion FromAxis(float inDegrees, const Vector3& inAxis);
	// Points z along the direction, and y as close to inUp as possible. Returns the identity for a zero direction.
	static Quaternion LookRotation(const Vector3& inForward, const Vector3& inUp = Vector3::Up());
	// The shortest rotation from one direction to the other.
	static Quaternion FromTo(const Vector3& inFrom, const Vector3& inTo);

	constexpr Quaternion operator*(const Quaternion& inOther) const
	{
		return {W * inOther.X + X * inOther.W + Y * inOther.Z - Z * inOther.Y,
		        W * inOther.Y + Y * inOther.W + Z * inOther.X - X * inOther.Z,
		        W * inOther.Z + Z * inOther.W + X * inOther.Y - Y * inOther.X,
		        W * inOther.W - X * inOther.X - Y * inOther.Y - Z * inOther.Z};
	}
	constexpr Vector3 operator*(const Vector3& inVector) const
	{
		const Vector3 axis{X, Y, Z};
		const Vector3 twist = Cross(axis, inVector) * 2.0f;
		return inVector + twist * W + Cross(axis, twist);
	}
	Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
	Quaternion Normalized() const;
	// Each angle in 0..360.
	Vector3 Euler() const;

	Vector3 Forward() const { return *this * Vector3::Forward(); }
	Vector3 Up() const { return *this * Vector3::Up(); }
	Vector3 Right() const { return *this * Vector3::Right(); }

	constexpr bool operator==(const Quaternion& inOther) const
	{
		return X == inOther.X && Y == inOther.Y && Z == inOther.Z && W == inOther.W;
	}
};

constexpr float Dot(const Quaternion& inA, const Quaternion& inB)
{
	return inA.X * inB.X + inA.Y * inB.Y + inA.Z * inB.Z + inA.W * inB.W;
}
// Normalized linear interpolation (nlerp) along the shorter arc.
Quaternion Lerp(const Quaternion& inFrom, const Quaternion& inTo, float inFactor);
// Spherical linear interpolation along the shorter arc.
Quaternion Slerp(const Quaternion& inFrom, const Quaternion& inTo, float inFactor);
Quaternion RotateTowards(const Quaternion& inFrom, const Quaternion& inTo, float inMaxDegrees);
// The angle between two rotations in degrees, 0..180.
float Angle(const Quaternion& inA, const Quaternion& inB);

} // namespace engine
