#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine
{

inline constexpr float DEGREES_TO_RADIANS = std::numbers::pi_v<float> / 180.0f;
inline constexpr float RADIANS_TO_DEGREES = 180.0f / std::numbers::pi_v<float>;

constexpr float Clamp01(float inValue)
{
	return std::clamp(inValue, 0.0f, 1.0f);
}
constexpr float Lerp(float inFrom, float inTo, float inFactor)
{
	return inFrom + (inTo - inFrom) * Clamp01(inFactor);
}
// The value wrapped into [0, length).
float Repeat(float inValue, float inLength);
// The shortest signed difference between two angles in degrees, in (-180, 180].
float DeltaAngle(float inCurrent, float inTarget);
float LerpAngle(float inFrom, float inTo, float inFactor);
float MoveTowards(float inCurrent, float inTarget, float inMaxStep);
// Halves are rounded to the even neighbour.
int RoundToInt(float inValue);

} // namespace engine
