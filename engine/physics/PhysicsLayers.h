#pragma once

#include <cstdint>
#include <string_view>

namespace engine
{

// Which layers' colliders meet, as solid things and as triggers.
class PhysicsLayers
{
public:
	static bool CanCollide(int inLayerA, int inLayerB);
	// A bit for each layer that meets this one.
	static std::uint32_t CollisionMask(int inLayer);
	// A bit for each layer that meets any.
	static std::uint32_t CollidingLayers();
	static void SetCanCollide(int inLayerA, int inLayerB, bool inMeet);
	// The layer of that name ("Glass"), or -1.
	static int Find(std::string_view inName);
};

} // namespace engine
