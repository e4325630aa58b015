#include "game/ai/cover/GroundCover.h"

#include "engine/core/Fields.h"
#include "engine/navigation/PathObstacle.h"
#include "game/ai/cover/CoverRanges.h"

namespace
{

const engine::Registration<GroundCover> GROUND_COVER("GroundCover");

constexpr float IS_COVERED_STANDING_SHARE = 0.5f;
constexpr float NOT_COVERED_PENALTY = -2.5f;
constexpr float CAN_SHOOT_AT_ALL = 5.0f;
constexpr float CAN_SHOOT_FROM_STAND_BONUS = 0.5f;
constexpr float CAN_SHOOT_FROM_STAND_SIDE_STEP_BONUS = 1.0f;

constexpr CoverRanges::BodyHeights CROUCHED{0.6f, 0.95f};
constexpr CoverRanges::BodyHeights STANDING{1.2f, 1.45f};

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
		CoverRanges::Find(*this, CROUCHED, inBand, m_StandartCoverPose);
		CoverRanges::Find(*this, STANDING, inBand, m_StandingCoverPose);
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

CoverData GroundCover::ProbeSector(int inSector)
{
	constexpr float DISTANCE = 8.0f; // metres
	CoverData data;
	GetBasicInfluence(*this, Position() + CoverRanges::SectorDirection(inSector, 0.0f) * DISTANCE, &data, 1.0f, 1.0f);
	return data;
}

bool GroundCover::AddsFireSectorsTo(GroundCover& inOther)
{
	for (int sector = 0; sector < CoverRanges::SECTORS; ++sector)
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
	for (int sector = 0; sector < CoverRanges::SECTORS; ++sector)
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
