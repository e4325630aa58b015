#pragma once

#include "engine/core/Component.h"
#include "game/ai/cover/CoverDefs.h"

#include <array>
#include <memory>
#include <vector>

class BasicBrain;
class Cover;
class CoverGroup;

// A cover as one enemy sees it.
struct CoverData
{
	float m_Value = 0.0f;
	int m_CoveredFlags = 0; // poses in which it shelters from him
	int m_ShootFlags = 0;   // poses from which he can be shot at
	engine::Ref<BasicBrain> m_Brain;
	engine::Ref<Cover> m_Cover;
};

// A place in a level behind something that stops bullets. One brain at a time can hold it. For each enemy it tells how
// good it is against him.
class Cover : public engine::Component
{
public:
	// How steeply the way to an enemy falls or rises. Each has ranges of its own.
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

	// What holds for a body in one pose.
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
	// Whether that is where one stands to be in cover.
	bool IsPlaceOf(const engine::Vector3& inFeet) const { return (inFeet - m_Position).SquaredLength() < 0.1f; }
	// Towards what shelters.
	const engine::Vector3& Forward() const { return m_Forward; }
	CoverGroup* ParentCoverGroup() const { return m_ParentCoverGroup.Get(); }
	void SetParentCoverGroup(CoverGroup& inGroup);
	// Locked and unlocked together with this one.
	Cover* LinkedCover() const { return m_LinkedCover.Get(); }
	void SetLinkedCover(Cover* inCover) { m_LinkedCover = inCover; }
	// Those that are worth less while this one is taken.
	void SetNearCovers(std::vector<engine::Ref<Cover>> inCovers) { m_NearCovers = std::move(inCovers); }
	int OccupiedCoversNearBy() const { return m_OccupiedCoversNearBy; }

	// --- Who holds it ---
	bool IsLocked() const { return m_LockedBy != nullptr; }
	bool IsLockedBy(const BasicBrain* inBrain) const { return inBrain != nullptr && m_LockedBy == inBrain; }
	BasicBrain* LockedBy() const { return m_LockedBy.Get(); }
	// Whoever holds it already keeps it.
	void Lock(BasicBrain* inBrain);
	// Throws when that brain does not hold it.
	void Unlock(BasicBrain* inBrain);

	// --- What it is worth ---
	virtual CoverDefs::CoverType GetCoverType() const = 0;
	// Against all those enemies; adds one entry for each.
	virtual float ComputeCoverValueAndData(const std::vector<BasicBrain*>& inEnemies, CoverDataList& outData,
	                                       float inIdealEnemyDistance, float inCoverMultiplier,
	                                       float inShootMultiplier);
	// The data may be none.
	static float GetBasicInfluence(Cover& inCover, const engine::Vector3& inEnemyPosition, CoverData* outData,
	                               float inCoverMultiplier, float inShootMultiplier);
	float GetOccupiedCoversPenalty() const;
	static float GetEnemyPenalty(const engine::SceneObject* inEnemy, const engine::Vector3& inCoverPosition,
	                             float inIdealDistance);
	static UpDownAngle GetUpDownAngleFromVector(const engine::Vector3& inDirection);
	// The enemy has moved since.
	static void UpdateFlags(CoverData& ioData);
	// The poses from which a shot at that place is free; 0 without a cover.
	static int CanShootAt(Cover* inCover, const engine::Vector3& inPosition);
	// The cover of the first entry, or its partner when more can be shot at from there.
	static Cover* SelectBetterLinkedCoverForShooting(const CoverDataList& inData, CoverDataList& outLinkedData);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	virtual void LockInternal(BasicBrain* inBrain);
	virtual void UnlockInternal(BasicBrain* inBrain);
	virtual float ComputeInfluence_CoveredFromDirection(UpDownAngle inBand, const engine::Vector3& inDirection,
	                                                    CoverData* outData);
	virtual float Compute_ShootDirectionInfluence(UpDownAngle inBand, const engine::Vector3& inDirection,
	                                              const engine::Vector3& inLeftDirection,
	                                              const engine::Vector3& inRightDirection, float inDistance,
	                                              CoverData* outData);
	// What it knows of that band is looked at next.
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
