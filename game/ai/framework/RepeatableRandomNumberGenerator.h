#pragma once

#include "engine/core/Random.h"

// The one source of what bots do by chance. Seeded with the match, they decide alike.
namespace RepeatableRandomNumberGenerator
{

// The upper bound is excluded; equal bounds give the lower one.
inline int RandomRange(int inMin, int inExclusiveMax)
{
	return engine::Random::Range(inMin, inExclusiveMax);
}

} // namespace RepeatableRandomNumberGenerator
