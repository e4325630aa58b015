#pragma once

#include "engine/maths/Vector.h"

#include <vector>

// Data of cover points: the directions in which they protect and from which enemies can be shot at. Bearings are
// radians clockwise from the world's forward axis, seen from above.
namespace CoverDefs
{

// Metres to step aside from a cover in order to shoot past the obstacle.
inline constexpr float SIDE_STEP_OFFSET_RIGHT = 0.7f;
inline constexpr float SIDE_STEP_OFFSET_LEFT = 0.6f;
inline constexpr float MID_HEIGHT = 0.9f; // for level designers; not used by code
inline constexpr float NEAR_COVER_RANGE = 2.0f;
inline constexpr float LINK_COVER_DISTANCE = 0.75f;

enum class CoverType
{
	Default = 1,
	Ground = 2,
	Air = 3
};

// Flags. Standart is the crouched pose.
enum CoverPose : int
{
	StandartPose_Cover = 1,
	StandingPose_Cover = 2,
	StandartPose_Shoot_Center = 4,
	StandartPose_Shoot_Left = 8,
	StandartPose_Shoot_Right = 16,
	StandingPose_Shoot_Center = 32,
	StandingPose_Shoot_Left = 64,
	StandingPose_Shoot_Right = 128
};

// Range of bearings. A start below 0 wraps around north.
struct Range
{
	float m_AngleStart = 0.0f;
	float m_AngleEnd = 3.14159274f;
};

struct RangeWithDistance : Range
{
	RangeWithDistance() = default;
	RangeWithDistance(float inStart, float inEnd, float inRange) : Range{inStart, inEnd}, m_Range(inRange) {}

	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("m_AngleStart", &RangeWithDistance::m_AngleStart);
		outRecord.Field("m_AngleEnd", &RangeWithDistance::m_AngleEnd);
		outRecord.Field("m_Range", &RangeWithDistance::m_Range);
	}

	float m_Range = 0.0f; // cover quality, or shooting range in metres
};

// In [0, 2 pi), clockwise seen from above. Returns 0 for straight up or down.
float GetBearing(const engine::Vector3& inDirection);

// Returns the cover quality of the first range that contains the direction, or 0.
float CheckRanges(const engine::Vector3& inDirection, const std::vector<RangeWithDistance>& inRanges);
// Whether the first range that contains the direction reaches that far.
bool CheckRanges(const engine::Vector3& inDirection, float inDistance, const std::vector<RangeWithDistance>& inRanges);
bool CheckRanges(const engine::Vector3& inDirection, const std::vector<Range>& inRanges);

} // namespace CoverDefs
