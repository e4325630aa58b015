#include "engine/physics/PhysicsWorld.h"

namespace engine
{

std::optional<RayHit> PhysicsWorld::Raycast(const Ray&, float, int)
{
	return std::nullopt;
}

std::vector<RayHit> PhysicsWorld::RaycastAll(const Ray&, float, int)
{
	return {};
}

std::vector<Collider*> PhysicsWorld::OverlapSphere(const Vector3&, float, int)
{
	return {};
}

std::optional<RayHit> PhysicsWorld::CapsuleCast(const Vector3&, const Vector3&, float, const Vector3&, float, int)
{
	return std::nullopt;
}

void PhysicsWorld::Step()
{
}

} // namespace engine
