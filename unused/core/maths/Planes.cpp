/*
 * Projects points and boxes between the world and the main camera's screen, and measures distances
 * to planes and lines. Both projections flip the vertical axis, and the box and plane helpers go
 * through them, so the whole set agrees on screen coordinates. The distance functions carry the
 * closest-point ones.
 */
#include "unused/core/maths/Planes.h"

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"

#include <algorithm>
#include <cmath>

namespace Utils
{

using engine::Vector2;
using engine::Vector3;

Vector2 World2Screen(const Vector3& inWorld)
{
	const engine::Camera* camera = engine::Camera::Main();
	if (camera == nullptr)
	{
		return {};
	}
	const Vector3 point = camera->WorldToScreen(inWorld);
	// On a screen 1080 high, a camera height of 1000 becomes 80; Screen2WorldRay undoes this with
	// the same subtraction.
	return {point.X, static_cast<float>(engine::Screen::Height()) - point.Y};
}

engine::Ray Screen2WorldRay(Vector2 inScreen)
{
	const engine::Camera* camera = engine::Camera::Main();
	return camera != nullptr
	           ? camera->ScreenToRay({inScreen.X, static_cast<float>(engine::Screen::Height()) - inScreen.Y})
	           : engine::Ray();
}

void Calculate2DBB(const engine::Bounds& inBox, Vector2& outMinimum, Vector2& outMaximum)
{
	const engine::Camera* camera = engine::Camera::Main();
	const bool isFlat = camera != nullptr && camera->IsOrthographic();
	const Vector3& extents = inBox.HalfExtents;
	for (int corner = 0; corner < (isFlat ? 4 : 8); ++corner)
	{
		// The bits of corner pick the signs: 5 is binary 101 and gives +X, -Y, +Z. A flat view
		// takes four corners at the centre's depth, which suffices while the camera looks along z.
		const Vector3 offset = {corner & 1 ? extents.X : -extents.X, corner & 2 ? extents.Y : -extents.Y,
		                        isFlat       ? 0.0f
		                        : corner & 4 ? extents.Z
		                                     : -extents.Z};
		const Vector2 point = World2Screen(inBox.Center + offset);
		// The first corner overwrites whatever the caller passed in.
		outMinimum = corner == 0 ? point : Vector2{std::min(outMinimum.X, point.X), std::min(outMinimum.Y, point.Y)};
		outMaximum = corner == 0 ? point : Vector2{std::max(outMaximum.X, point.X), std::max(outMaximum.Y, point.Y)};
	}
}

void GetWorldPlaneFromScreen(Vector2 inA, Vector2 inB, Vector3& outNormal, Vector3& outOrigin)
{
	GetPlaneFromRays(Screen2WorldRay(inA), Screen2WorldRay(inB), outNormal, outOrigin);
}

void GetPlaneFromRays(const engine::Ray& inA, const engine::Ray& inB, Vector3& outNormal, Vector3& outOrigin)
{
	// Swapping the rays flips the normal, and with it the sign of GetDistance.
	outNormal = Cross(inA.Direction, inB.Direction).Normalized();
	outOrigin = inA.Origin;
}

float GetDistance(const Vector3& inNormal, const Vector3& inOrigin, const Vector3& inPoint)
{
	return Dot(inNormal, inPoint - inOrigin);
}

float GetDistance(Vector2 inNormal, Vector2 inOrigin, Vector2 inPoint)
{
	return Dot(inNormal, inPoint - inOrigin);
}

Vector3 GetClosestPointOnPlane(const Vector3& inNormal, const Vector3& inOrigin, const Vector3& inPoint)
{
	// The normal must have length 1. With normal (0, 1, 0) and origin (0, 2, 0), the point (3, 5,
	// 1) lies 3 above and lands on (3, 2, 1).
	return inPoint - inNormal * GetDistance(inNormal, inOrigin, inPoint);
}

Vector2 GetClosestPointOnLine(Vector2 inNormal, Vector2 inOrigin, Vector2 inPoint)
{
	return inPoint - inNormal * GetDistance(inNormal, inOrigin, inPoint);
}

float GetYOnPlane(const Vector3& inNormal, const Vector3& inOrigin, float inX, float inZ)
{
	if (std::abs(inNormal.Y) <= 0.001f)
	{
		return -1000.0f;
	}
	// Solves the plane equation for y, hence the guard against a tiny divisor above.
	return -(inNormal.X * inX + inNormal.Z * inZ - Dot(inNormal, inOrigin)) / inNormal.Y;
}

} // namespace Utils
