#pragma once

#include <cstdint>

namespace engine
{

// Collision matrix (collision filter): which of the 32 layers collide, for solid colliders and triggers. At first, all
// of them do.
class PhysicsLayers
{
public:
	static bool CanCollide(int inLayerA, int inLayerB);
	// Bit mask of the layers that collide with this one.
	static std::uint32_t CollisionMask(int inLayer);
	// Bit mask of the layers that collide with any layer.
	static std::uint32_t CollidingLayers();
	// Between the layers of one bit mask and those of the other.
	static void DisableCollisions(int inLayerMaskA, int inLayerMaskB);
};

} // namespace engine
