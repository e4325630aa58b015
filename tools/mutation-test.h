// Wraps each operand of && and || in the sources that tools/mutation-test copies.
#pragma once

#include <array>
#include <atomic>
#include <cstdlib>
#include <fstream>
#include <type_traits>

namespace mutation
{

inline void Log(int inOperand, bool inValue)
{
	static const char* const file = std::getenv("MUTATION_LOG");
	if (file != nullptr)
	{
		std::ofstream(file, std::ios::app) << inOperand << ' ' << inValue << '\n';
	}
}

template <int T_Operand, bool T_Neutral>
bool Run(bool inValue)
{
	static const char* const dropped = std::getenv("MUTATION_DROPPED");
	static const bool isDropped = dropped != nullptr && std::atoi(dropped) == T_Operand;
	static std::array<std::atomic_flag, 2> logged;
	if (!logged[inValue].test_and_set(std::memory_order_relaxed))
	{
		Log(T_Operand, inValue);
	}
	return isDropped ? T_Neutral : inValue;
}

// Returns the operand's value, or the one without effect if the operand is dropped: true for &&, false for ||.
template <int T_Operand, bool T_Neutral>
constexpr bool Operand(const auto& inOperand)
{
	const bool value = static_cast<bool>(inOperand);
	return std::is_constant_evaluated() ? value : Run<T_Operand, T_Neutral>(value);
}

} // namespace mutation
