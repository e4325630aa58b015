#pragma once

#include "engine/core/Time.h"

#include <cstdint>
#include <cstdio>
#include <cstdlib>

// Seeds for tests with random input. Usually there is one round with the same seed every time; tools/fuzz sets the
// duration and the first seed.
//
//     for (FuzzIterations rounds; rounds.Next();)
//     {
//         engine::RandomSource random(rounds.Seed());
class FuzzIterations
{
public:
	bool Next()
	{
		++m_Seed;
		const bool isNext = m_Seed == m_First || engine::Time::Real() < m_End;
		if (isNext && m_End > 0.0)
		{
			std::printf("Round with the seed %llu\n", static_cast<unsigned long long>(m_Seed - 1));
			std::fflush(stdout);
		}
		return isNext;
	}
	std::uint64_t Seed() const { return m_Seed; }

private:
	static double Read(const char* inVariable)
	{
		const char* text = std::getenv(inVariable);
		return text != nullptr ? std::atof(text) : 0.0;
	}

	std::uint64_t m_First = static_cast<std::uint64_t>(Read("HEIST_FUZZ_SEED")) + 1;
	std::uint64_t m_Seed = m_First - 1;
	double m_End = Read("HEIST_FUZZ_SECONDS") > 0.0 ? engine::Time::Real() + Read("HEIST_FUZZ_SECONDS") : 0.0;
};
