#pragma once

#include "engine/maths/Shapes.h"

// Planes and lines as a normal and any point on them, and how the main camera sees the world. Screen points count from
// the top here. Without a camera, as on a server, everything is seen at zero.
namespace Utils
{

engine::Vector2 World2Screen(const engine::Vector3& inWorld);
engine::Ray Screen2WorldRay(engine::Vector2 inScreen);
// The rectangle on the screen around all corners of the box.
void Calculate2DBB(const engine::Bounds& inBox, engine::Vector2& outMinimum, engine::Vector2& outMaximum);

// Through the lines of sight of both points.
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
// The plane's height there; -1000 for one that is nearly upright.
float GetYOnPlane(const engine::Vector3& inNormal, const engine::Vector3& inOrigin, float inX, float inZ);

} // namespace Utils
