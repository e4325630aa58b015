#pragma once

#include "engine/maths/Vector.h"

#include <vector>

namespace engine
{

class Collider;

// A contact of two solid colliders, as seen by one of them. At least one belongs to a rigid body; `Other` is a
// CharacterController if a character walked into the body.
struct Contact
{
	Collider& Own;
	Collider& Other;
	std::vector<Vector3> Points; // at least one
	Vector3 Normal;              // from Other toward Own
};

} // namespace engine
