#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>

namespace engine
{

// The one generator of the game. Seeded alike, a match draws alike.
class Random
{
public:
	static void Seed(std::uint64_t inSeed);
	// In [min, max): the upper bound is excluded. An empty range gives its minimum.
	static int Range(int inMin, int inMax);
	// In [min, max]: both ends included.
	static float Range(float inMin, float inMax);
	static float Value() { return Range(0.0f, 1.0f); }
	static Vector3 InUnitSphere();
	static Vector3 OnUnitSphere();
};

// A generator of one's own, where drawing must not disturb the game's.
class RandomSource
{
public:
	explicit RandomSource(std::uint64_t inSeed);
	int Range(int inMin, int inMax);
	float Range(float inMin, float inMax);

private:
	std::uint64_t Next();

	std::uint64_t m_State[4];
};

} // namespace engine
