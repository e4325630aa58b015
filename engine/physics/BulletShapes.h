#pragma once

#include "engine/physics/BodyWorld.h"

namespace engine
{

// Creates Bullet's shapes for colliders.

void AddShape(CollisionObject& ioObject, ColliderProxy& inProxy);

// Combines all solid parts of a body into one shape. Returns their centre, relative to the body's object.
Vector3 JoinShapes(CollisionObject& ioObject, const std::vector<ColliderProxy*>& inParts);

btVector3 InertiaOf(const CollisionObject& inObject, float inMass);

// Enables continuous collision detection, so that small fast bodies do not tunnel through walls.
void EnableCcd(btRigidBody& ioBody);

} // namespace engine
