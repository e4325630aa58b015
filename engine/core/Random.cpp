/*
 * Draws pseudorandom numbers from four words of state, which each draw advances. The functions of
 * Random share one source with a fixed initial seed, so results repeat from run to run as long as
 * the seed and the order of draws stay the same.
 */
#include "engine/core/Random.h"

#include <bit>

namespace engine
{

namespace
{

RandomSource& Shared()
{
	static RandomSource source(0x5eed);
	return source;
}

} // namespace

// xoshiro256**, seeded by splitmix64.
RandomSource::RandomSource(std::uint64_t inSeed)
{
	for (std::uint64_t& word : m_State)
	{
		// Each word mixes a different sum, so the state can't become all zero, which the generator
		// would never leave, even for seed 0.
		inSeed += 0x9e3779b97f4a7c15u;
		std::uint64_t mixed = inSeed;
		mixed = (mixed ^ (mixed >> 30)) * 0xbf58476d1ce4e5b9u;
		mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111ebu;
		word = mixed ^ (mixed >> 31);
	}
}

std::uint64_t RandomSource::Next()
{
	const std::uint64_t result = std::rotl(m_State[1] * 5, 7) * 9;
	const std::uint64_t shifted = m_State[1] << 17;
	m_State[2] ^= m_State[0];
	m_State[3] ^= m_State[1];
	m_State[1] ^= m_State[2];
	m_State[0] ^= m_State[3];
	m_State[2] ^= shifted;
	m_State[3] = std::rotl(m_State[3], 45);
	return result;
}

int RandomSource::Range(int inMin, int inMax)
{
	if (inMax <= inMin)
	{
		return inMin;
	}
	// In 64 bits, because the distance between two ints can exceed the range of int.
	const std::uint64_t span = static_cast<std::uint64_t>(static_cast<std::int64_t>(inMax) - inMin);
	// Scales 32 random bits to the span instead of using a remainder. For Range(0, 6), 0x80000000
	// gives 3 and the maximum 0xffffffff gives 5, so 6 is never reached.
	return static_cast<int>(inMin + static_cast<std::int64_t>((Next() >> 32) * span >> 32));
}

float RandomSource::Range(float inMin, float inMax)
{
	// 24 bits divided by their maximum, so that both ends are possible.
	const double share = static_cast<double>(Next() >> 40) / 16777215.0;
	return static_cast<float>(inMin + (static_cast<double>(inMax) - inMin) * share);
}

void Random::Seed(std::uint64_t inSeed)
{
	Shared() = RandomSource(inSeed);
}

int Random::Range(int inMin, int inMax)
{
	return Shared().Range(inMin, inMax);
}

float Random::Range(float inMin, float inMax)
{
	return Shared().Range(inMin, inMax);
}

Vector3 Random::InUnitSphere()
{
	Vector3 point;
	do
	{
		// Points in the cube but outside the sphere are drawn again, which keeps the distribution
		// even. The number of draws therefore varies.
		point = {Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
	} while (point.SquaredLength() > 1.0f);
	return point;
}

Vector3 Random::OnUnitSphere()
{
	Vector3 direction;
	while (direction.SquaredLength() < 0.5f)
	{
		direction = InUnitSphere().Normalized();
	}
	return direction;
}

} // namespace engine
