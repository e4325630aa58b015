#pragma once

#include "engine/core/Random.h"

// Random numbers for the decisions of bots. With the same seed, a match is reproducible.
namespace RepeatableRandomNumberGenerator
{

// Returns inMin if both bounds are equal.
inline int RandomRange(int inMin, int inExclusiveMax)
{
	return engine::Random::Range(inMin, inExclusiveMax);
}

} // namespace RepeatableRandomNumberGenerator
