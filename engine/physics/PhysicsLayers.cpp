#include "engine/physics/PhysicsLayers.h"

#include "engine/physics/ColliderBroadphase.h"

#include <array>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <numeric>

namespace engine
{

namespace
{

constexpr int COUNT = 32;

struct NamedLayer
{
	std::string_view Name;
	int Layer;
};

// Bullets and melee attacks hit glass, while characters see and aim through it: layer 12.
constexpr NamedLayer NAMED_LAYERS[] = {{"Glass", 12}};

class Matrix
{
public:
	Matrix()
	{
		m_Rows.fill(~0u);
		// Water and hitboxes, which lie inside the characters' own capsules, are only found by queries.
		for (const int layer : {4, 17})
		{
			for (int other = 0; other < COUNT; ++other)
			{
				Set(layer, other, false);
			}
		}
		// Characters do not collide with each other, or a crowd would jam a doorway. Nor do they collide with what lies
		// on the ground: shell casings and grenades (25) and ragdolls (18 and 26).
		for (const int character : {8, 9, 10, 11})
		{
			for (const int other : {8, 9, 10, 11, 18, 25, 26})
			{
				Set(character, other, false);
			}
		}
		for (const int small : {18, 25, 26})
		{
			for (const int other : {18, 25, 26})
			{
				Set(small, other, false);
			}
			// Space that is kept free of characters.
			Set(small, 22, false);
		}
	}

	std::uint32_t Row(int inLayer) const { return m_Rows[inLayer & 31]; }
	std::uint32_t AllRows() const { return std::accumulate(m_Rows.begin(), m_Rows.end(), 0u, std::bit_or()); }
	void Set(int inA, int inB, bool inMeet)
	{
		const auto set = [inMeet](std::uint32_t& outRow, int inLayer) {
			outRow = inMeet ? outRow | 1u << (inLayer & 31) : outRow & ~(1u << (inLayer & 31));
		};
		set(m_Rows[inA & 31], inB);
		set(m_Rows[inB & 31], inA);
	}

private:
	std::array<std::uint32_t, COUNT> m_Rows{};
};

Matrix& TheMatrix()
{
	static Matrix matrix;
	return matrix;
}

} // namespace

bool PhysicsLayers::CanCollide(int inLayerA, int inLayerB)
{
	return (CollisionMask(inLayerA) >> (inLayerB & 31) & 1u) != 0;
}

std::uint32_t PhysicsLayers::CollisionMask(int inLayer)
{
	return TheMatrix().Row(inLayer);
}

std::uint32_t PhysicsLayers::CollidingLayers()
{
	return TheMatrix().AllRows();
}

void PhysicsLayers::SetCanCollide(int inLayerA, int inLayerB, bool inMeet)
{
	TheMatrix().Set(inLayerA, inLayerB, inMeet);
	ColliderBroadphase::The().MarkAllNew();
}

int PhysicsLayers::Find(std::string_view inName)
{
	for (const NamedLayer& layer : NAMED_LAYERS)
	{
		if (layer.Name == inName)
		{
			return layer.Layer;
		}
	}
	return -1;
}

} // namespace engine
