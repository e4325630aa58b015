#pragma once

#include <cmath>

namespace engine
{

// Vectors with a smaller squared distance are equal.
inline constexpr float SAME_VECTOR_SQUARED = 9.99999944e-11f;

struct Vector2
{
	float X = 0.0f;
	float Y = 0.0f;

	constexpr Vector2() = default;
	constexpr Vector2(float inX, float inY) : X(inX), Y(inY) {}

	constexpr Vector2 operator+(Vector2 inOther) const { return {X + inOther.X, Y + inOther.Y}; }
	constexpr Vector2 operator-(Vector2 inOther) const { return {X - inOther.X, Y - inOther.Y}; }
	constexpr Vector2 operator-() const { return {-X, -Y}; }
	constexpr Vector2 operator*(float inFactor) const { return {X * inFactor, Y * inFactor}; }
	constexpr Vector2 operator/(float inDivisor) const { return {X / inDivisor, Y / inDivisor}; }
	constexpr Vector2& operator+=(Vector2 inOther) { return *this = *this + inOther; }
	constexpr Vector2& operator-=(Vector2 inOther) { return *this = *this - inOther; }
	constexpr Vector2& operator*=(float inFactor) { return *this = *this * inFactor; }

	constexpr float SquaredLength() const { return X * X + Y * Y; }
	float Length() const { return std::sqrt(SquaredLength()); }
	Vector2 Normalized() const;

	constexpr bool operator==(Vector2 inOther) const { return (*this - inOther).SquaredLength() < SAME_VECTOR_SQUARED; }
};

// Left-handed: x to the right, y up, z forward.
struct Vector3
{
	float X = 0.0f;
	float Y = 0.0f;
	float Z = 0.0f;

	constexpr Vector3() = default;
	constexpr Vector3(float inX, float inY, float inZ) : X(inX), Y(inY), Z(inZ) {}

	static constexpr Vector3 Zero() { return {}; }
	static constexpr Vector3 One() { return {1.0f, 1.0f, 1.0f}; }
	static constexpr Vector3 Up() { return {0.0f, 1.0f, 0.0f}; }
	static constexpr Vector3 Right() { return {1.0f, 0.0f, 0.0f}; }
	static constexpr Vector3 Forward() { return {0.0f, 0.0f, 1.0f}; }

	constexpr Vector3 operator+(const Vector3& inOther) const { return {X + inOther.X, Y + inOther.Y, Z + inOther.Z}; }
	constexpr Vector3 operator-(const Vector3& inOther) const { return {X - inOther.X, Y - inOther.Y, Z - inOther.Z}; }
	constexpr Vector3 operator-() const { return {-X, -Y, -Z}; }
	constexpr Vector3 operator*(float inFactor) const { return {X * inFactor, Y * inFactor, Z * inFactor}; }
	constexpr Vector3 operator/(float inDivisor) const { return {X / inDivisor, Y / inDivisor, Z / inDivisor}; }
	constexpr Vector3& operator+=(const Vector3& inOther) { return *this = *this + inOther; }
	constexpr Vector3& operator-=(const Vector3& inOther) { return *this = *this - inOther; }
	constexpr Vector3& operator*=(float inFactor) { return *this = *this * inFactor; }

	constexpr float SquaredLength() const { return X * X + Y * Y + Z * Z; }
	float Length() const { return std::sqrt(SquaredLength()); }
	// Returns zero for a vector too short to have a direction.
	Vector3 Normalized() const;
	bool IsFinite() const { return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Z); }

	constexpr bool operator==(const Vector3& inOther) const
	{
		return (*this - inOther).SquaredLength() < SAME_VECTOR_SQUARED;
	}
};

constexpr Vector2 operator*(float inFactor, Vector2 inVector)
{
	return inVector * inFactor;
}
constexpr Vector3 operator*(float inFactor, const Vector3& inVector)
{
	return inVector * inFactor;
}

constexpr float Dot(Vector2 inA, Vector2 inB)
{
	return inA.X * inB.X + inA.Y * inB.Y;
}
constexpr float Dot(const Vector3& inA, const Vector3& inB)
{
	return inA.X * inB.X + inA.Y * inB.Y + inA.Z * inB.Z;
}
constexpr Vector3 Cross(const Vector3& inA, const Vector3& inB)
{
	return {inA.Y * inB.Z - inA.Z * inB.Y, inA.Z * inB.X - inA.X * inB.Z, inA.X * inB.Y - inA.Y * inB.X};
}
// Component-wise product.
constexpr Vector3 Scale(const Vector3& inA, const Vector3& inB)
{
	return {inA.X * inB.X, inA.Y * inB.Y, inA.Z * inB.Z};
}
inline float Distance(const Vector3& inA, const Vector3& inB)
{
	return (inA - inB).Length();
}

// The factor is clamped to 0..1.
Vector3 Lerp(const Vector3& inFrom, const Vector3& inTo, float inFactor);
// Goes straight toward the target by at most the given distance, never past it.
Vector3 MoveTowards(const Vector3& inFrom, const Vector3& inTo, float inMaxDistance);
// Unsigned, in degrees.
float Angle(const Vector3& inFrom, const Vector3& inTo);
Vector3 ClampLength(const Vector3& inVector, float inMaxLength);
Vector3 ProjectOnPlane(const Vector3& inVector, const Vector3& inNormal);
Vector3 Reflect(const Vector3& inDirection, const Vector3& inNormal);

} // namespace engine
