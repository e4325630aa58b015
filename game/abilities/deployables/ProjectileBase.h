#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class SceneObject;
}

// STAND-IN: what abilities throw does not fly yet; other throwers use where it would start.
class ProjectileBase
{
public:
	static constexpr float CheckSphereRadius = 0.25f;
	static constexpr float HeadOffset = 0.2f;

	// Where something may leave the hand: at the point itself, or just below the camera when that is inside a wall.
	static engine::Vector3 CheckProjectileCollision(const engine::Vector3& inTargetPosition,
	                                                const engine::SceneObject& inCamera);
};
