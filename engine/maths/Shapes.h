#pragma once

#include "engine/maths/Vector.h"

#include <array>
#include <cstdint>

namespace engine
{

struct Ray
{
	Vector3 Origin;
	Vector3 Direction = Vector3::Forward();

	Vector3 PointAt(float inDistance) const { return Origin + Direction * inDistance; }
};

// Axis-aligned bounding box (AABB).
struct Bounds
{
	Vector3 Center;
	Vector3 HalfExtents;

	Vector3 Min() const { return Center - HalfExtents; }
	Vector3 Max() const { return Center + HalfExtents; }
	Vector3 Size() const { return HalfExtents * 2.0f; }
	bool Contains(const Vector3& inPoint) const;
	bool Intersects(const Bounds& inOther) const;
	void Encapsulate(const Vector3& inPoint);
	void Encapsulate(const Bounds& inOther);
};

// Axis-aligned rectangle. On screens, y points up from the lower left corner.
struct Rect
{
	float X = 0.0f;
	float Y = 0.0f;
	float Width = 0.0f;
	float Height = 0.0f;

	constexpr float Right() const { return X + Width; }
	constexpr float Top() const { return Y + Height; }
	constexpr Vector2 Center() const { return {X + Width * 0.5f, Y + Height * 0.5f}; }
	constexpr bool Contains(Vector2 inPoint) const
	{
		return inPoint.X >= X && inPoint.Y >= Y && inPoint.X < Right() && inPoint.Y < Top();
	}
	constexpr bool Overlaps(const Rect& inOther) const
	{
		return X < inOther.Right() && inOther.X < Right() && Y < inOther.Top() && inOther.Y < Top();
	}
	constexpr bool operator==(const Rect&) const = default;
};

struct Color
{
	float R = 1.0f;
	float G = 1.0f;
	float B = 1.0f;
	float A = 1.0f;

	constexpr bool operator==(const Color&) const = default;
	constexpr Color operator*(const Color& inOther) const
	{
		return {R * inOther.R, G * inOther.G, B * inOther.B, A * inOther.A};
	}

	// Red, green, blue, alpha.
	std::array<std::uint8_t, 4> ToBytes() const;
};

Color Lerp(const Color& inFrom, const Color& inTo, float inFactor);

} // namespace engine
