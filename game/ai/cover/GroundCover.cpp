#include "game/ai/cover/GroundCover.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/navigation/PathObstacle.h"
#include "game/ai/paths/LevelNavigation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{

const engine::Registration<GroundCover> GROUND_COVER("GroundCover");
const engine::Registration<AirCover> AIR_COVER("AirCover");

constexpr float IS_COVERED_STANDING_SHARE = 0.5f;
constexpr float NOT_COVERED_PENALTY = -2.5f;
constexpr float CAN_SHOOT_AT_ALL = 5.0f;
constexpr float CAN_SHOOT_FROM_STAND_BONUS = 0.5f;
constexpr float CAN_SHOOT_FROM_STAND_SIDE_STEP_BONUS = 1.0f;

constexpr int SECTORS = 16;
constexpr float SECTOR = 2.0f * std::numbers::pi_v<float> / SECTORS;
constexpr float SHELTERED_WITHIN = 1.1f; // metres to an obstacle that still protects
constexpr float SHOOTING_REACH = 30.0f;  // maximum shooting range, in metres

// Heights of a body's middle and of its weapon.
struct BodyHeights
{
	float Middle;
	float Weapon;
};
constexpr BodyHeights CROUCHED{0.6f, 0.95f};
constexpr BodyHeights STANDING{1.2f, 1.45f};
constexpr BodyHeights FLYING{0.0f, 0.0f};

// How steep the rays of each band are, in degrees.
constexpr std::array<float, Cover::MaxValue> ELEVATIONS{0.0f, -30.0f, -55.0f, -75.0f, 30.0f, 55.0f, 75.0f};

engine::Vector3 SectorDirection(int inSector, float inElevation)
{
	const float bearing = (static_cast<float>(inSector) + 0.5f) * SECTOR;
	const float elevation = inElevation * engine::DEGREES_TO_RADIANS;
	return {std::sin(bearing) * std::cos(elevation), std::sin(elevation), std::cos(bearing) * std::cos(elevation)};
}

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

void FindRanges(const Cover& inCover, const BodyHeights& inHeights, Cover::UpDownAngle inBand,
                Cover::CoverPose& outPose)
{
	const engine::Vector3 middle = inCover.Position() + engine::Vector3::Up() * inHeights.Middle;
	const engine::Vector3 weapon = engine::Vector3::Up() * inHeights.Weapon;
	RangeCollector covered(outPose.m_CoveredRanges[inBand]);
	for (int sector = 0; sector < SECTORS; ++sector)
	{
		const float free = GetFreeDistance(middle, SectorDirection(sector, ELEVATIONS[inBand]), SHELTERED_WITHIN);
		covered.Add(sector, free < SHELTERED_WITHIN ? 1.0f : 0.0f);
	}
	const auto findShots = [&](const engine::Vector3& inPlace, std::vector<CoverDefs::RangeWithDistance>& outRanges) {
		RangeCollector shots(outRanges);
		// A wall prevents the step aside.
		const engine::Vector3 start = inCover.Position() + weapon;
		const engine::Vector3 step = inPlace + weapon - start;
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

} // namespace

void GroundCover::Describe(engine::TypeDescription& outType)
{
	Cover::Describe(outType);
}

void GroundCover::ComputeElevationBand(UpDownAngle inBand)
{
	if (!m_IsPrepared[inBand])
	{
		m_IsPrepared[inBand] = true;
		FindRanges(*this, CROUCHED, inBand, m_StandartCoverPose);
		FindRanges(*this, STANDING, inBand, m_StandingCoverPose);
	}
}

void GroundCover::LockInternal(BasicBrain* inBrain)
{
	Cover::LockInternal(inBrain);
	CutMesh(true);
}

void GroundCover::UnlockInternal(BasicBrain* inBrain)
{
	Cover::UnlockInternal(inBrain);
	CutMesh(false);
}

void GroundCover::CutMesh(bool inIsCut)
{
	if (auto* const cut = GetComponent<engine::PathObstacle>())
	{
		cut->SetEnabled(inIsCut);
	}
}

void AirCover::ComputeElevationBand(UpDownAngle inBand)
{
	if (!m_IsPrepared[inBand])
	{
		m_IsPrepared[inBand] = true;
		FindRanges(*this, FLYING, inBand, m_StandartCoverPose);
	}
}

CoverData GroundCover::ProbeSector(int inSector)
{
	constexpr float DISTANCE = 8.0f; // metres
	CoverData data;
	GetBasicInfluence(*this, Position() + SectorDirection(inSector, 0.0f) * DISTANCE, &data, 1.0f, 1.0f);
	return data;
}

bool GroundCover::AddsFireSectorsTo(GroundCover& inOther)
{
	for (int sector = 0; sector < SECTORS; ++sector)
	{
		const CoverData here = ProbeSector(sector);
		const CoverData there = inOther.ProbeSector(sector);
		if (here.m_CoveredFlags != 0 && there.m_CoveredFlags != 0 && here.m_ShootFlags != 0 && there.m_ShootFlags == 0)
		{
			return true;
		}
	}
	return false;
}

bool GroundCover::IsUseful()
{
	for (int sector = 0; sector < SECTORS; ++sector)
	{
		const CoverData data = ProbeSector(sector);
		if (data.m_CoveredFlags != 0 && (data.m_ShootFlags & ~CoverDefs::StandartPose_Shoot_Center) != 0)
		{
			return true;
		}
	}
	return false;
}

float GroundCover::ComputeInfluence_CoveredFromDirection(UpDownAngle inBand, const engine::Vector3& inDirection,
                                                         CoverData* outData)
{
	const float crouched = Cover::ComputeInfluence_CoveredFromDirection(inBand, inDirection, outData);
	const float standing = CoverDefs::CheckRanges(inDirection, m_StandingCoverPose.m_CoveredRanges[inBand]);
	if (standing > 0.0f && outData != nullptr)
	{
		outData->m_CoveredFlags |= CoverDefs::StandingPose_Cover;
	}
	if (crouched > 0.0f)
	{
		return crouched;
	}
	return standing > 0.0f ? standing * 10.0f * IS_COVERED_STANDING_SHARE : NOT_COVERED_PENALTY;
}

float GroundCover::Compute_ShootDirectionInfluence(UpDownAngle inBand, const engine::Vector3& inDirection,
                                                   const engine::Vector3& inLeftDirection,
                                                   const engine::Vector3& inRightDirection, float inDistance,
                                                   CoverData* outData)
{
	const float crouched = Cover::Compute_ShootDirectionInfluence(inBand, inDirection, inLeftDirection,
	                                                              inRightDirection, inDistance, outData);
	const CoverPose& pose = m_StandingCoverPose;
	const bool isStraight = pose.m_ShootRanges[inBand].empty() ||
	                        CoverDefs::CheckRanges(inDirection, inDistance, pose.m_ShootRanges[inBand]);
	const bool isRight = CoverDefs::CheckRanges(inRightDirection, inDistance, pose.m_RightSideStepShootRanges[inBand]);
	const bool isLeft = CoverDefs::CheckRanges(inLeftDirection, inDistance, pose.m_LeftSideStepShootRanges[inBand]);
	if (outData != nullptr)
	{
		outData->m_ShootFlags |= (isStraight ? CoverDefs::StandingPose_Shoot_Center : 0) |
		                         (isRight ? CoverDefs::StandingPose_Shoot_Right : 0) |
		                         (isLeft ? CoverDefs::StandingPose_Shoot_Left : 0);
	}
	float standing = (isStraight ? CAN_SHOOT_FROM_STAND_BONUS : 0.0f) +
	                 (isRight || isLeft ? CAN_SHOOT_FROM_STAND_SIDE_STEP_BONUS : 0.0f);
	if (crouched <= 0.0f && standing > 0.0f)
	{
		standing += CAN_SHOOT_AT_ALL;
	}
	return crouched + standing;
}
