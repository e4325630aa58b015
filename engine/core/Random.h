#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>

namespace engine
{

// The game's shared random number generator (PRNG). Deterministic: the same seed gives the same sequence.
class Random
{
public:
	static void Seed(std::uint64_t inSeed);
	// In [min, max): the upper bound is excluded. An empty range returns inMin.
	static int Range(int inMin, int inMax);
	// In [min, max]: both ends included.
	static float Range(float inMin, float inMax);
	static float Value() { return Range(0.0f, 1.0f); }
	static Vector3 InUnitSphere();
	static Vector3 OnUnitSphere();
};

// A separate random number generator, for draws that must not change the game's sequence.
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
