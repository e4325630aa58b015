#pragma once

#include "engine/core/Component.h"
#include "game/ai/cover/CoverDefs.h"

#include <array>
#include <memory>
#include <vector>

class BasicBrain;
class Cover;
class CoverGroup;

// Rating of a cover against one enemy.
struct CoverData
{
	float m_Value = 0.0f;
	int m_CoveredFlags = 0; // poses in which it protects from the enemy
	int m_ShootFlags = 0;   // poses from which the enemy can be shot at
	engine::Ref<BasicBrain> m_Brain;
	engine::Ref<Cover> m_Cover;
};

// Cover point: a place behind something that stops bullets. One brain at a time can lock it. It is rated separately
// against each enemy.
class Cover : public engine::Component
{
public:
	// Elevation bands: the vertical angle to an enemy. Each band has its own ranges.
	enum UpDownAngle
	{
		Center,
		DownLow,
		DownMid,
		DownHigh,
		UpLow,
		UpMid,
		UpHigh,
		MaxValue
	};

	// Directions in which a pose is protected and can shoot, for each elevation band.
	struct CoverPose
	{
		using Ranges = std::array<std::vector<CoverDefs::RangeWithDistance>, MaxValue>;

		Ranges m_CoveredRanges;
		Ranges m_ShootRanges;
		Ranges m_LeftSideStepShootRanges;
		Ranges m_RightSideStepShootRanges;
	};

	using CoverDataList = std::vector<CoverData>;

	const engine::Vector3& Position() const { return m_Position; }
	const engine::Vector3& PositionLeft() const { return m_PositionLeft; }
	const engine::Vector3& PositionRight() const { return m_PositionRight; }
	// Whether a body at inFeet is in this cover.
	bool IsPlaceOf(const engine::Vector3& inFeet) const { return (inFeet - m_Position).SquaredLength() < 0.1f; }
	// Direction towards the obstacle.
	const engine::Vector3& Forward() const { return m_Forward; }
	CoverGroup* ParentCoverGroup() const { return m_ParentCoverGroup.Get(); }
	void SetParentCoverGroup(CoverGroup& inGroup);
	// A second position behind the same obstacle. Both are locked and unlocked together.
	Cover* LinkedCover() const { return m_LinkedCover.Get(); }
	void SetLinkedCover(Cover* inCover) { m_LinkedCover = inCover; }
	// Covers that are rated lower while this one is locked.
	void SetNearCovers(std::vector<engine::Ref<Cover>> inCovers) { m_NearCovers = std::move(inCovers); }

	// --- Locking ---
	bool IsLocked() const { return m_LockedBy != nullptr; }
	bool IsLockedBy(const BasicBrain* inBrain) const { return inBrain != nullptr && m_LockedBy == inBrain; }
	BasicBrain* LockedBy() const { return m_LockedBy.Get(); }
	// Covers that are already locked keep their owner.
	void Lock(BasicBrain* inBrain);
	// Throws if inBrain doesn't hold the lock.
	void Unlock(BasicBrain* inBrain);

	// --- Rating ---
	virtual CoverDefs::CoverType GetCoverType() const = 0;
	// Returns the sum of the ratings against all enemies, and adds an entry for each.
	virtual float ComputeCoverValueAndData(const std::vector<BasicBrain*>& inEnemies, CoverDataList& outData,
	                                       float inIdealEnemyDistance, float inCoverMultiplier,
	                                       float inShootMultiplier);
	// outData may be null.
	static float GetBasicInfluence(Cover& inCover, const engine::Vector3& inEnemyPosition, CoverData* outData,
	                               float inCoverMultiplier, float inShootMultiplier);
	float GetOccupiedCoversPenalty() const;
	static float GetEnemyPenalty(const engine::SceneObject* inEnemy, const engine::Vector3& inCoverPosition,
	                             float inIdealDistance);
	static UpDownAngle GetUpDownAngleFromVector(const engine::Vector3& inDirection);
	// Updates the flags after the enemy has moved.
	static void UpdateFlags(CoverData& ioData);
	// Returns the poses from which inPosition can be shot at; 0 if inCover is null.
	static int CanShootAt(Cover* inCover, const engine::Vector3& inPosition);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

	// --- Not called yet ---
	int OccupiedCoversNearBy() const { return m_OccupiedCoversNearBy; }
	// Returns the cover of the first entry, or its linked cover if that is better for shooting.
	static Cover* SelectBetterLinkedCoverForShooting(const CoverDataList& inData, CoverDataList& outLinkedData);

protected:
	virtual void LockInternal(BasicBrain* inBrain);
	virtual void UnlockInternal(BasicBrain* inBrain);
	virtual float ComputeInfluence_CoveredFromDirection(UpDownAngle inBand, const engine::Vector3& inDirection,
	                                                    CoverData* outData);
	virtual float Compute_ShootDirectionInfluence(UpDownAngle inBand, const engine::Vector3& inDirection,
	                                              const engine::Vector3& inLeftDirection,
	                                              const engine::Vector3& inRightDirection, float inDistance,
	                                              CoverData* outData);
	// Called before the ranges of a band are read.
	virtual void ComputeElevationBand(UpDownAngle) {}

	CoverPose m_StandartCoverPose;

private:
	engine::Vector3 m_Position;
	engine::Vector3 m_PositionLeft;
	engine::Vector3 m_PositionRight;
	engine::Vector3 m_Forward;
	engine::Ref<CoverGroup> m_ParentCoverGroup;
	engine::Ref<Cover> m_LinkedCover;
	std::vector<engine::Ref<Cover>> m_NearCovers;
	int m_OccupiedCoversNearBy = 0;
	engine::Ref<BasicBrain> m_LockedBy;
};
