/*
 * Evaluates a curve by binary search for the first key after the given time.
 */
#include "engine/maths/Curve.h"

#include <algorithm>

namespace engine
{

float Curve::At(float inTime) const
{
	const auto after = std::upper_bound(m_Keys.begin(), m_Keys.end(), inTime,
	                                    [](float inWhen, const Key& inKey) { return inWhen < inKey.Time; });
	if (after == m_Keys.begin())
	{
		return m_Keys.empty() ? 0.0f : m_Keys.front().Value;
	}
	const Key& before = *(after - 1);
	if (after == m_Keys.end())
	{
		return before.Value;
	}
	// The times differ here even if keys share a time, because inTime lies before the later key
	// but not before the earlier.
	return before.Value + (after->Value - before.Value) * (inTime - before.Time) / (after->Time - before.Time);
}

} // namespace engine
