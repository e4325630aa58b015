#include "game/core/scene/Physics.h"

#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"

void Physics::SetUpCollisionMatrix()
{
	using engine::PhysicsLayers;
	// Grenades, shell casings and ragdolls.
	constexpr int ON_THE_GROUND = Bit(HitColliderRagdoll) | Bit(DynamicSmall) | Bit(Ragdoll);
	// Only found by queries. Hitboxes lie inside the characters' own capsules.
	PhysicsLayers::DisableCollisions(Bit(Water) | Bit(HitCollider), engine::PhysicsWorld::ALL_LAYERS);
	// If characters collided with each other, a crowd would jam a doorway.
	PhysicsLayers::DisableCollisions(Characters, Characters | ON_THE_GROUND);
	PhysicsLayers::DisableCollisions(ON_THE_GROUND, ON_THE_GROUND | Bit(FreeSpace));
}
