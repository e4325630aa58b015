/*
 * Looks up the range that a direction falls into and reads its cover quality or shooting distance.
 * GetBearing drops the height and turns the direction into an angle, which FindRange compares with
 * the list. The first match decides, so the order of overlapping ranges matters.
 */
#include "game/ai/cover/CoverDefs.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace CoverDefs
{

namespace
{

constexpr float FULL_CIRCLE = 2.0f * std::numbers::pi_v<float>;

template <class T>
const T* FindRange(const engine::Vector3& inDirection, const std::vector<T>& inRanges)
{
	const float bearing = GetBearing(inDirection);
	const auto found = std::find_if(inRanges.begin(), inRanges.end(), [&](const Range& inRange) {
		// Bearings are not negative, so a range from -0.5 to 0.5 needs the second test to contain
		// 6.0: 6.0 - 6.283 = -0.283, which is above -0.5.
		return (inRange.m_AngleStart <= bearing && bearing <= inRange.m_AngleEnd) ||
		       (inRange.m_AngleStart < 0.0f && bearing - FULL_CIRCLE >= inRange.m_AngleStart);
	});
	return found != inRanges.end() ? &*found : nullptr;
}

} // namespace

float GetBearing(const engine::Vector3& inDirection)
{
	const float angle = std::atan2(inDirection.X, inDirection.Z);
	return angle < 0.0f ? angle + FULL_CIRCLE : angle;
}

float CheckRanges(const engine::Vector3& inDirection, const std::vector<RangeWithDistance>& inRanges)
{
	const RangeWithDistance* const range = FindRange(inDirection, inRanges);
	return range != nullptr ? range->m_Range : 0.0f;
}

bool CheckRanges(const engine::Vector3& inDirection, float inDistance, const std::vector<RangeWithDistance>& inRanges)
{
	const RangeWithDistance* const range = FindRange(inDirection, inRanges);
	return range != nullptr && inDistance <= range->m_Range;
}

bool CheckRanges(const engine::Vector3& inDirection, const std::vector<Range>& inRanges)
{
	return FindRange(inDirection, inRanges) != nullptr;
}

} // namespace CoverDefs
