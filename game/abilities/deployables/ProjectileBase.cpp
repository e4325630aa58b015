#include "game/abilities/deployables/ProjectileBase.h"

#include "engine/core/SceneObject.h"
#include "engine/physics/PhysicsWorld.h"

namespace
{
// The level, and things of some size.
constexpr int WALLS = 1 << 0 | 1 << 23 | 1 << 24 | 1 << 27;
} // namespace

engine::Vector3 ProjectileBase::CheckProjectileCollision(const engine::Vector3& inTargetPosition,
                                                         const engine::SceneObject& inCamera)
{
	const bool isInWall = !engine::PhysicsWorld::OverlapSphere(inTargetPosition, CheckSphereRadius, WALLS).empty();
	return isInWall ? inCamera.Position() - engine::Vector3::Up() * HeadOffset : inTargetPosition;
}
