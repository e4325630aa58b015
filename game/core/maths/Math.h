#pragma once

#include "engine/maths/Shapes.h"

namespace engine
{
class SceneObject;
}

// Angles and nearness.
namespace Math
{

// The world's directions turned into the object's box; its place is the centre.
engine::Bounds GetBoundingBox(const engine::SceneObject& inTransform);

bool IsNear(float inA, float inB, float inRange);
bool IsNear(const engine::Vector3& inA, const engine::Vector3& inB, float inRange);

// Takes off one whole turn at most. A limit from 0 to 0 is none.
float NormalizeAndClampAngleDeg(float inAngle, engine::Vector2 inLimit);

// In radians, 0 to a whole turn, counted against the way from forward to right.
float GetAngle(const engine::Vector3& inFrom, const engine::Vector3& inTo);

} // namespace Math
