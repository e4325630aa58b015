#pragma once

#include "engine/maths/Shapes.h"

namespace engine
{
class SceneObject;
}

// Helpers for angles, distances and bounding boxes.
namespace Math
{

// Returns a box around the object's position, as large as its scale. Correct only if the object is not rotated, or by
// right angles.
engine::Bounds GetBoundingBox(const engine::SceneObject& inTransform);

bool IsNear(float inA, float inB, float inRange);
bool IsNear(const engine::Vector3& inA, const engine::Vector3& inB, float inRange);

// Adds or subtracts one full turn at most, then clamps. A limit of (0, 0) does not clamp.
float NormalizeAndClampAngleDeg(float inAngle, engine::Vector2 inLimit);

// Counter-clockwise seen from above, in radians from 0 to 2 pi.
float GetAngle(const engine::Vector3& inFrom, const engine::Vector3& inTo);

} // namespace Math
