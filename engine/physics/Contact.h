#pragma once

#include "engine/maths/Vector.h"

#include <vector>

namespace engine
{

class Collider;

// Two solid colliders that touch, as one of the two sides is told of it. One of them belongs to a moving rigid body;
// `Other` is a CharacterController when a character walked into the body.
struct Contact
{
	Collider& Own;
	Collider& Other;
	std::vector<Vector3> Points; // at least one
	Vector3 Normal;              // from the other toward the own one
};

} // namespace engine
