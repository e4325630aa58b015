#pragma once

#include "engine/maths/Shapes.h"

// Planes and lines, given by a normal and any point on them, and projections of the main camera. Screen coordinates
// begin at the top here. Without a camera, as on a server, projections return zero.
namespace Utils
{

engine::Vector2 World2Screen(const engine::Vector3& inWorld);
engine::Ray Screen2WorldRay(engine::Vector2 inScreen);
// Returns the bounding rectangle of the box on the screen.
void Calculate2DBB(const engine::Bounds& inBox, engine::Vector2& outMinimum, engine::Vector2& outMaximum);

// The plane through the view rays of both points.
void GetWorldPlaneFromScreen(engine::Vector2 inA, engine::Vector2 inB, engine::Vector3& outNormal,
                             engine::Vector3& outOrigin);
void GetPlaneFromRays(const engine::Ray& inA, const engine::Ray& inB, engine::Vector3& outNormal,
                      engine::Vector3& outOrigin);

// Signed: negative behind the plane.
float GetDistance(const engine::Vector3& inNormal, const engine::Vector3& inOrigin, const engine::Vector3& inPoint);
float GetDistance(engine::Vector2 inNormal, engine::Vector2 inOrigin, engine::Vector2 inPoint);
engine::Vector3 GetClosestPointOnPlane(const engine::Vector3& inNormal, const engine::Vector3& inOrigin,
                                       const engine::Vector3& inPoint);
engine::Vector2 GetClosestPointOnLine(engine::Vector2 inNormal, engine::Vector2 inOrigin, engine::Vector2 inPoint);
// Returns the plane's height at that position, or -1000 if the plane is nearly vertical.
float GetYOnPlane(const engine::Vector3& inNormal, const engine::Vector3& inOrigin, float inX, float inZ);

} // namespace Utils
