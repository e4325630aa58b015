#pragma once

#include <vector>

namespace engine
{

// Piecewise linear curve of a value over time: interpolates between keys, and is constant before the first and after
// the last one. Data files write it as "0 0, 0.5 1, 1 0": time and value of each key.
class Curve
{
public:
	struct Key
	{
		float Time = 0.0f;
		float Value = 0.0f;
	};

	Curve() = default;
	// The keys must be sorted by time.
	explicit Curve(std::vector<Key> inKeys) : m_Keys(std::move(inKeys)) {}

	// Returns 0 without keys.
	float At(float inTime) const;
	const std::vector<Key>& Keys() const { return m_Keys; }

private:
	std::vector<Key> m_Keys;
};

} // namespace engine
