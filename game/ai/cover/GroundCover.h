#pragma once

#include "game/ai/cover/Cover.h"

#include <array>

// Cover point for standing and crouching. Raycasts find out in which directions it protects and allows shooting, for
// each elevation band on first use.
class GroundCover final : public Cover
{
public:
	CoverDefs::CoverType GetCoverType() const override { return CoverDefs::CoverType::Ground; }

	// Whether there is a direction in which it protects, and allows shooting by standing up or stepping aside.
	bool IsUseful();
	// Whether there is a direction in which both covers protect, but only this one allows shooting.
	bool AddsFireSectorsTo(GroundCover& inOther);

	static void Describe(engine::TypeDescription& outType);

protected:
	float ComputeInfluence_CoveredFromDirection(UpDownAngle inBand, const engine::Vector3& inDirection,
	                                            CoverData* outData) override;
	float Compute_ShootDirectionInfluence(UpDownAngle inBand, const engine::Vector3& inDirection,
	                                      const engine::Vector3& inLeftDirection,
	                                      const engine::Vector3& inRightDirection, float inDistance,
	                                      CoverData* outData) override;
	void ComputeElevationBand(UpDownAngle inBand) override;
	void LockInternal(BasicBrain* inBrain) override;
	void UnlockInternal(BasicBrain* inBrain) override;

private:
	void CutMesh(bool inIsCut);
	// Rates the cover against an enemy at the same height, some metres away in that direction.
	CoverData ProbeSector(int inSector);

	CoverPose m_StandingCoverPose;
	std::array<bool, MaxValue> m_IsPrepared{};
};
