#pragma once

#include "engine/maths/Vector.h"

namespace engine
{

struct Ray
{
	Vector3 Origin;
	Vector3 Direction = Vector3::Forward();

	Vector3 PointAt(float inDistance) const { return Origin + Direction * inDistance; }
};

// An axis-aligned box.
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

struct Color
{
	float R = 1.0f;
	float G = 1.0f;
	float B = 1.0f;
	float A = 1.0f;

	constexpr bool operator==(const Color&) const = default;
};

Color Lerp(const Color& inFrom, const Color& inTo, float inFactor);

} // namespace engine
