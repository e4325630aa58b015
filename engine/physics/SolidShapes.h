#pragma once

#include "engine/physics/BodyWorld.h"

namespace engine
{

// Makes Bullet's shapes for colliders.

void AddShape(SolidObject& ioSolid, ColliderPlace& inPlace);

// One shape for all solid parts of a body; gives back their middle, seen from the body's object.
Vector3 JoinShapes(SolidObject& ioSolid, const std::vector<ColliderPlace*>& inParts);

btVector3 InertiaOf(const SolidObject& inSolid, float inMass);

// Lets Bullet search the way ahead of a fast small body, which could pass through a wall between two steps.
void LookAhead(btRigidBody& ioBody);

} // namespace engine
