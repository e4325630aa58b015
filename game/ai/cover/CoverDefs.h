#pragma once

#include "engine/maths/Vector.h"

#include <vector>

// How covers describe what they shelter from and what can be shot at from them. Bearings are radians clockwise from
// the world's forward axis, seen from above.
namespace CoverDefs
{

// Metres to either side of a cover from which one can shoot past it.
inline constexpr float SIDE_STEP_OFFSET_RIGHT = 0.7f;
inline constexpr float SIDE_STEP_OFFSET_LEFT = 0.6f;
inline constexpr float MID_HEIGHT = 0.9f; // for whoever plans a level; no rule asks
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

// A start below 0 reaches back over the north.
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

	float m_Range = 0.0f; // how well it covers, or how far one can shoot in metres
};

// In [0, 2 pi), seen from above. Straight up and down count as north.
float GetBearing(const engine::Vector3& inDirection);

// How well one is covered in that direction; 0: not at all. The first range that fits counts.
float CheckRanges(const engine::Vector3& inDirection, const std::vector<RangeWithDistance>& inRanges);
// Whether one can shoot that far.
bool CheckRanges(const engine::Vector3& inDirection, float inDistance, const std::vector<RangeWithDistance>& inRanges);
bool CheckRanges(const engine::Vector3& inDirection, const std::vector<Range>& inRanges);

} // namespace CoverDefs
