#pragma once

#include "engine/physics/BodyWorld.h"

namespace engine
{

// Makes Bullet's shapes for colliders.

void AddShape(CollisionObject& ioObject, ColliderProxy& inProxy);

// One shape for all solid parts of a body; gives back their middle, seen from the body's object.
Vector3 JoinShapes(CollisionObject& ioObject, const std::vector<ColliderProxy*>& inParts);

btVector3 InertiaOf(const CollisionObject& inObject, float inMass);

// Lets Bullet search the way ahead of a fast small body, which could pass through a wall between two steps.
void EnableCcd(btRigidBody& ioBody);

} // namespace engine
