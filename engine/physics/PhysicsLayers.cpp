#include "engine/physics/PhysicsLayers.h"

#include "engine/physics/ColliderBroadphase.h"

#include <array>
#include <functional>
#include <numeric>

namespace engine
{

namespace
{

using Matrix = std::array<std::uint32_t, 32>;

constexpr Matrix AllCollide()
{
	Matrix rows{};
	rows.fill(~0u);
	return rows;
}

constinit Matrix g_Rows = AllCollide();

void ClearBits(int inRows, int inBits)
{
	for (std::size_t layer = 0; layer < g_Rows.size(); ++layer)
	{
		if ((static_cast<std::uint32_t>(inRows) >> layer & 1u) != 0)
		{
			g_Rows[layer] &= ~static_cast<std::uint32_t>(inBits);
		}
	}
}

} // namespace

bool PhysicsLayers::CanCollide(int inLayerA, int inLayerB)
{
	return (CollisionMask(inLayerA) >> (inLayerB & 31) & 1u) != 0;
}

std::uint32_t PhysicsLayers::CollisionMask(int inLayer)
{
	return g_Rows[inLayer & 31];
}

std::uint32_t PhysicsLayers::CollidingLayers()
{
	return std::accumulate(g_Rows.begin(), g_Rows.end(), 0u, std::bit_or());
}

void PhysicsLayers::DisableCollisions(int inLayerMaskA, int inLayerMaskB)
{
	ClearBits(inLayerMaskA, inLayerMaskB);
	ClearBits(inLayerMaskB, inLayerMaskA);
	ColliderBroadphase::The().MarkAllNew();
}

} // namespace engine
