#pragma once

#include "game/ai/cover/Cover.h"

#include <array>

// A cover that one stands or crouches behind. It finds out by rays what it shelters from and what can be shot at from
// it, each band of heights when somebody first asks.
class GroundCover final : public Cover
{
public:
	CoverDefs::CoverType GetCoverType() const override { return CoverDefs::CoverType::Ground; }

	// Whether there is a direction that it shelters from and that one can shoot in all the same.
	bool IsUseful();
	// Whether there is one from which both shelter and in which one can shoot from here only.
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
	// As for an enemy on the level, some metres away in that direction.
	CoverData ProbeSector(int inSector);

	CoverPose m_StandingCoverPose;
	std::array<bool, MaxValue> m_IsPrepared{};
};

// A cover for what flies. Only a level's makers place them; what they shelter from is found out in the same way.
class AirCover final : public Cover
{
public:
	CoverDefs::CoverType GetCoverType() const override { return CoverDefs::CoverType::Air; }

	static void Describe(engine::TypeDescription& outType) { Cover::Describe(outType); }

protected:
	void ComputeElevationBand(UpDownAngle inBand) override;

private:
	std::array<bool, MaxValue> m_IsPrepared{};
};
