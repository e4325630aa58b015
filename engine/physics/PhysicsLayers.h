#pragma once

#include <cstdint>
#include <string_view>

namespace engine
{

// Collision matrix (collision filter): which layers collide, for solid colliders and triggers.
class PhysicsLayers
{
public:
	static bool CanCollide(int inLayerA, int inLayerB);
	// Bit mask of the layers that collide with this one.
	static std::uint32_t CollisionMask(int inLayer);
	// Bit mask of the layers that collide with any layer.
	static std::uint32_t CollidingLayers();
	static void SetCanCollide(int inLayerA, int inLayerB, bool inMeet);
	// The layer of that name ("Glass"), or -1.
	static int Find(std::string_view inName);
};

} // namespace engine
