#pragma once

#include <bit>
#include <bitset>
#include <cstddef>
#include <cstdint>

namespace engine
{

inline constexpr int MAX_PROPERTIES = 128;

// Set of properties of one type, by index.
using PropertySet = std::bitset<MAX_PROPERTIES>;

// Iterates over the indices in a set, lowest first, without testing the others: `for (std::size_t i : Members(set))`.
class Members
{
public:
	explicit Members(const PropertySet& inSet)
	    : m_Low((inSet << HALF >> HALF).to_ullong()), m_High((inSet >> HALF).to_ullong())
	{
	}

	struct End
	{
	};
	Members begin() const { return *this; }
	End end() const { return {}; }

	bool operator!=(End) const { return (m_Low | m_High) != 0; }
	std::size_t operator*() const
	{
		return static_cast<std::size_t>(m_Low != 0 ? std::countr_zero(m_Low) : HALF + std::countr_zero(m_High));
	}
	void operator++()
	{
		// Clears the lowest bit.
		if (m_Low != 0)
		{
			m_Low &= m_Low - 1;
		}
		else
		{
			m_High &= m_High - 1;
		}
	}

private:
	static constexpr int HALF = 64;
	static_assert(MAX_PROPERTIES == 2 * HALF);

	std::uint64_t m_Low;
	std::uint64_t m_High;
};

} // namespace engine
