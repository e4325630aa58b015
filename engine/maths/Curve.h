#pragma once

#include <vector>

namespace engine
{

// A value over time, with straight lines between its keys; before the first and after the last key it stays. Data
// files write it as "0 0, 0.5 1, 1 0": time and value of each key.
class Curve
{
public:
	struct Key
	{
		float Time = 0.0f;
		float Value = 0.0f;
	};

	Curve() = default;
	// In the order of their times.
	explicit Curve(std::vector<Key> inKeys) : m_Keys(std::move(inKeys)) {}

	// 0 without keys.
	float At(float inTime) const;
	const std::vector<Key>& Keys() const { return m_Keys; }

private:
	std::vector<Key> m_Keys;
};

} // namespace engine
