/*
 * Casts rays in SECTORS directions from a cover point and turns the hits into angular ranges in
 * the pose. For one elevation band, Find makes four lists: where an obstacle protects the body,
 * and where the weapon has a free line from the cover itself, from its left and from its right
 * side step. RangeCollector empties a list at the start and leaves out sectors without a positive
 * value, so a direction missing from it is unprotected or blocked.
 */
#include "game/ai/cover/CoverRanges.h"

#include "engine/maths/Scalar.h"
#include "game/ai/paths/LevelNavigation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{

constexpr float SECTOR = 2.0f * std::numbers::pi_v<float> / CoverRanges::SECTORS;
constexpr float SHELTERED_WITHIN = 1.1f; // metres to an obstacle that still protects
constexpr float SHOOTING_REACH = 30.0f;  // maximum shooting range, in metres

// How steep the rays of each band are, in degrees.
constexpr std::array<float, Cover::MaxValue> ELEVATIONS{0.0f, -30.0f, -55.0f, -75.0f, 30.0f, 55.0f, 75.0f};

// Returns the free distance in that direction, at most inLength.
float GetFreeDistance(const engine::Vector3& inFrom, const engine::Vector3& inDirection, float inLength)
{
	const auto hit = LevelNavigation::Raycast({inFrom, inDirection}, inLength);
	return hit ? hit->Distance : inLength;
}

// Builds angular ranges from one value per sector. Similar neighbours are merged.
class RangeCollector
{
public:
	explicit RangeCollector(std::vector<CoverDefs::RangeWithDistance>& outRanges) : m_Ranges(outRanges)
	{
		m_Ranges.clear();
	}

	void Add(int inSector, float inValue)
	{
		const float start = static_cast<float>(inSector) * SECTOR;
		// The small tolerance absorbs rounding between neighbouring sectors. Values 30 and 29.4
		// become one range with 29.4, the lower one, so a range never claims more than its sectors
		// allow; 25 would start a new range. Sectors 15 and 0 aren't joined.
		const bool goesOn = !m_Ranges.empty() && m_Ranges.back().m_AngleEnd >= start - 0.001f &&
		                    std::abs(m_Ranges.back().m_Range - inValue) < 1.0f;
		if (inValue <= 0.0f)
		{
			return;
		}
		if (goesOn)
		{
			m_Ranges.back().m_AngleEnd = start + SECTOR;
			m_Ranges.back().m_Range = std::min(m_Ranges.back().m_Range, inValue);
			return;
		}
		m_Ranges.emplace_back(start, start + SECTOR, inValue);
	}

private:
	std::vector<CoverDefs::RangeWithDistance>& m_Ranges;
};

} // namespace

engine::Vector3 CoverRanges::SectorDirection(int inSector, float inElevation)
{
	// Half a sector is added to aim at the middle: sector 0 points to 11.25 degrees, counted from
	// +Z towards +X.
	const float bearing = (static_cast<float>(inSector) + 0.5f) * SECTOR;
	const float elevation = inElevation * engine::DEGREES_TO_RADIANS;
	return {std::sin(bearing) * std::cos(elevation), std::sin(elevation), std::cos(bearing) * std::cos(elevation)};
}

void CoverRanges::Find(const Cover& inCover, const BodyHeights& inHeights, Cover::UpDownAngle inBand,
                       Cover::CoverPose& outPose)
{
	const engine::Vector3 middle = inCover.Position() + engine::Vector3::Up() * inHeights.Middle;
	const engine::Vector3 weapon = engine::Vector3::Up() * inHeights.Weapon;
	RangeCollector covered(outPose.m_CoveredRanges[inBand]);
	for (int sector = 0; sector < SECTORS; ++sector)
	{
		const float free = GetFreeDistance(middle, SectorDirection(sector, ELEVATIONS[inBand]), SHELTERED_WITHIN);
		// Without a hit, the free distance equals the full length and the sector is left out. The
		// constant 1 lets adjoining protected sectors merge.
		covered.Add(sector, free < SHELTERED_WITHIN ? 1.0f : 0.0f);
	}
	const auto findShots = [&](const engine::Vector3& inPlace, std::vector<CoverDefs::RangeWithDistance>& outRanges) {
		RangeCollector shots(outRanges);
		// A wall prevents the step aside.
		const engine::Vector3 start = inCover.Position() + weapon;
		const engine::Vector3 step = inPlace + weapon - start;
		// The first check keeps a step of zero, from the cover's own position, from being
		// normalized. If the step is blocked, the list stays empty.
		if (step.Length() > 0.01f &&
		    GetFreeDistance(start, step.Normalized(), step.Length() + 0.2f) < step.Length() + 0.2f)
		{
			return;
		}
		for (int sector = 0; sector < SECTORS; ++sector)
		{
			const float free =
			    GetFreeDistance(inPlace + weapon, SectorDirection(sector, ELEVATIONS[inBand]), SHOOTING_REACH);
			// An obstacle right ahead blocks the shots.
			shots.Add(sector, free > SHELTERED_WITHIN * 2.0f ? free : 0.0f);
		}
	};
	findShots(inCover.Position(), outPose.m_ShootRanges[inBand]);
	findShots(inCover.PositionLeft(), outPose.m_LeftSideStepShootRanges[inBand]);
	findShots(inCover.PositionRight(), outPose.m_RightSideStepShootRanges[inBand]);
}
