/*
 * Rates a cover point against enemies and keeps track of which brain holds it. For an enemy,
 * GetBasicInfluence turns the direction into an elevation band, then adds a protection score and a
 * shooting score taken from that band's ranges. ComputeCoverValueAndData combines this with
 * penalties for distance and for occupied covers nearby, and leaves one entry per enemy, whose
 * flags can be updated later. Locking feeds back into rating, because a lock raises a counter in
 * the near covers and an unlock lowers it.
 */
#include "game/ai/cover/Cover.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/ai/cover/CoverGroup.h"
#include "game/characters/records/BasicBrain.h"

#include <cmath>
#include <stdexcept>
#include <string>

namespace
{

constexpr float IS_COVERED_BONUS = 10.0f;
constexpr float CAN_SHOOT = 5.0f;
constexpr float CAN_SHOOT_FROM_BONUS = 0.7f;
constexpr float CAN_SHOOT_FROM_SIDE_STEP_BONUS = 2.0f;
constexpr float OCCUPIED_PENALTY_PER_COVER = -3.0f;
constexpr float ENEMY_IS_NEAR_BONUS = 10.0f;
constexpr float TOO_FAR_PENALTY = -3.5f; // per metre

// Cosines of the angles between the bands, 15, 45 and 65 degrees.
constexpr float DOT_ANGLE_LOW = 0.966f;
constexpr float DOT_ANGLE_MID = 0.707f;
constexpr float DOT_ANGLE_HIGH = 0.423f;

engine::Vector3 RootPositionOf(const BasicBrain& inBrain)
{
	const engine::SceneObject* const root = inBrain.Memory().RootTransform.Get();
	return root != nullptr ? root->Position() : engine::Vector3::Zero();
}

std::string Describe(const BasicBrain* inBrain)
{
	const engine::SceneObject* const root = inBrain != nullptr ? inBrain->Memory().RootTransform.Get() : nullptr;
	return root != nullptr ? root->Name() : "nobody";
}

[[noreturn]] void FailLock(const std::string& inProblem, const BasicBrain* inBrain, const Cover& inCover)
{
	throw std::invalid_argument(std::to_string(engine::Time::Now()) + " " + inProblem + " [" +
	                            (inBrain != nullptr ? Describe(inBrain) : "null") + "] - locked by: " +
	                            Describe(inCover.LockedBy()) + "|" + std::to_string(inCover.InstanceId()));
}

} // namespace

void Cover::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LinkedCover", &Cover::m_LinkedCover);
}

// Copies the pose once. The rating and IsPlaceOf read these copies, so moving the object
// afterwards has no effect on them.
void Cover::HandleCreated()
{
	const engine::SceneObject& object = Holder();
	m_Position = object.Position();
	m_PositionRight = m_Position + object.Right() * CoverDefs::SIDE_STEP_OFFSET_RIGHT;
	m_PositionLeft = m_Position - object.Right() * CoverDefs::SIDE_STEP_OFFSET_LEFT;
	m_Forward = object.Forward();
}

void Cover::Lock(BasicBrain* inBrain)
{
	LockInternal(inBrain);
	if (m_LinkedCover)
	{
		m_LinkedCover->LockInternal(inBrain);
	}
}

void Cover::Unlock(BasicBrain* inBrain)
{
	UnlockInternal(inBrain);
	// Another brain may have locked the linked cover.
	if (m_LinkedCover && m_LinkedCover->IsLockedBy(inBrain))
	{
		m_LinkedCover->UnlockInternal(inBrain);
	}
}

void Cover::LockInternal(BasicBrain* inBrain)
{
	if (inBrain == nullptr)
	{
		FailLock("Locking Cover with invalid Brain", inBrain, *this);
	}
	// Leaving here keeps the near covers' counters at one step per lock, even if the owner locks
	// again. A single Unlock then balances them, provided m_NearCovers has not been replaced in
	// between.
	if (IsLocked())
	{
		return;
	}
	m_LockedBy = inBrain;
	for (const engine::Ref<Cover>& cover : m_NearCovers)
	{
		if (cover)
		{
			++cover->m_OccupiedCoversNearBy;
		}
	}
}

void Cover::UnlockInternal(BasicBrain* inBrain)
{
	// This check comes first so that a free cover gets its own message. A null brain skips it and
	// fails the next one, as IsLockedBy(nullptr) is false.
	if (inBrain != nullptr && !IsLocked())
	{
		FailLock("Unlocking not-locked Cover with Brain:", inBrain, *this);
	}
	if (!IsLockedBy(inBrain))
	{
		FailLock("Unlocking Cover with invalid Brain", inBrain, *this);
	}
	m_LockedBy = nullptr;
	for (const engine::Ref<Cover>& cover : m_NearCovers)
	{
		if (cover)
		{
			--cover->m_OccupiedCoversNearBy;
		}
	}
}

float Cover::ComputeCoverValueAndData(const std::vector<BasicBrain*>& inEnemies, CoverDataList& outData,
                                      float inIdealEnemyDistance, float inCoverMultiplier, float inShootMultiplier)
{
	float sum = 0.0f;
	for (BasicBrain* enemy : inEnemies)
	{
		CoverData& data = outData.emplace_back();
		data.m_Cover = *this;
		data.m_Brain = enemy;
		// The occupancy penalty counts once per enemy: one locked near cover costs 3 points
		// against one enemy and 9 in the sum against three.
		data.m_Value = GetBasicInfluence(*this, RootPositionOf(*enemy), &data, inCoverMultiplier, inShootMultiplier) +
		               GetOccupiedCoversPenalty() +
		               GetEnemyPenalty(enemy->Memory().RootTransform.Get(), m_Position, inIdealEnemyDistance);
		sum += data.m_Value;
	}
	return sum;
}

float Cover::GetBasicInfluence(Cover& inCover, const engine::Vector3& inEnemyPosition, CoverData* outData,
                               float inCoverMultiplier, float inShootMultiplier)
{
	const engine::Vector3 way = inEnemyPosition - inCover.m_Position;
	const engine::Vector3 direction = way.Normalized();
	const UpDownAngle band = GetUpDownAngleFromVector(direction);
	// Has to precede both scores, since an override may prepare the band's ranges here.
	inCover.ComputeElevationBand(band);
	// With multipliers of 1, a cover quality of 0.8 and a target in reach from the centre and one
	// side give 8 + 7.7 = 15.7. Band and distance are those of the centre even for the side steps;
	// only the directions differ.
	return inCover.ComputeInfluence_CoveredFromDirection(band, direction, outData) * inCoverMultiplier +
	       inCover.Compute_ShootDirectionInfluence(
	           band, direction, (inEnemyPosition - inCover.m_PositionLeft).Normalized(),
	           (inEnemyPosition - inCover.m_PositionRight).Normalized(), way.Length(), outData) *
	           inShootMultiplier;
}

float Cover::GetOccupiedCoversPenalty() const
{
	return static_cast<float>(m_OccupiedCoversNearBy) * OCCUPIED_PENALTY_PER_COVER;
}

float Cover::GetEnemyPenalty(const engine::SceneObject* inEnemy, const engine::Vector3& inCoverPosition,
                             float inIdealDistance)
{
	if (inEnemy == nullptr)
	{
		return 0.0f;
	}
	const float distance = engine::Distance(inEnemy->Position(), inCoverPosition);
	const float nearRange = 0.65f * inIdealDistance;
	// For an ideal distance of 10 the limit is 16.5, so an enemy at 18.5 m costs 2 * 3.5 = 7
	// points.
	if (distance > inIdealDistance + nearRange)
	{
		return (distance - (inIdealDistance + nearRange)) * TOO_FAR_PENALTY;
	}
	return (1.0f - std::abs(distance - inIdealDistance)) / (inIdealDistance - nearRange) * ENEMY_IS_NEAR_BONUS;
}

Cover::UpDownAngle Cover::GetUpDownAngleFromVector(const engine::Vector3& inDirection)
{
	const engine::Vector3 flat = engine::Vector3{inDirection.X, 0.0f, inDirection.Z}.Normalized();
	// Both vectors have length 1, so this is the cosine of the elevation. For (0, -0.6, 0.8) it is
	// 0.8, between 0.707 and 0.966, and the negative Y makes that DownLow.
	const float level = engine::Dot(inDirection, flat); // 1: horizontal, 0: straight up or down
	const bool isDown = inDirection.Y < 0.0f;
	if (level >= DOT_ANGLE_LOW)
	{
		return Center;
	}
	if (level >= DOT_ANGLE_MID)
	{
		return isDown ? DownLow : UpLow;
	}
	if (level >= DOT_ANGLE_HIGH)
	{
		return isDown ? DownMid : UpMid;
	}
	return isDown && level > 0.0f ? DownHigh : UpHigh;
}

float Cover::ComputeInfluence_CoveredFromDirection(UpDownAngle inBand, const engine::Vector3& inDirection,
                                                   CoverData* outData)
{
	const float weight = CoverDefs::CheckRanges(inDirection, m_StandartCoverPose.m_CoveredRanges[inBand]);
	if (weight <= 0.0f)
	{
		return IS_COVERED_BONUS * -0.5f;
	}
	if (outData != nullptr)
	{
		outData->m_CoveredFlags |= CoverDefs::StandartPose_Cover;
	}
	return weight * IS_COVERED_BONUS;
}

float Cover::Compute_ShootDirectionInfluence(UpDownAngle inBand, const engine::Vector3& inDirection,
                                             const engine::Vector3& inLeftDirection,
                                             const engine::Vector3& inRightDirection, float inDistance,
                                             CoverData* outData)
{
	const CoverPose& pose = m_StandartCoverPose;
	const bool isStraight = CoverDefs::CheckRanges(inDirection, inDistance, pose.m_ShootRanges[inBand]);
	const bool isRight = CoverDefs::CheckRanges(inRightDirection, inDistance, pose.m_RightSideStepShootRanges[inBand]);
	const bool isLeft = CoverDefs::CheckRanges(inLeftDirection, inDistance, pose.m_LeftSideStepShootRanges[inBand]);
	if (outData != nullptr)
	{
		outData->m_ShootFlags |= (isStraight ? CoverDefs::StandartPose_Shoot_Center : 0) |
		                         (isRight ? CoverDefs::StandartPose_Shoot_Right : 0) |
		                         (isLeft ? CoverDefs::StandartPose_Shoot_Left : 0);
	}
	// The centre alone gives 0.7 + 5 = 5.7, a side step alone 7, both together 7.7. A second side
	// adds nothing, and no line of fire gives 0.
	const float value =
	    (isStraight ? CAN_SHOOT_FROM_BONUS : 0.0f) + (isRight || isLeft ? CAN_SHOOT_FROM_SIDE_STEP_BONUS : 0.0f);
	return value > 0.0f ? value + CAN_SHOOT : 0.0f;
}

void Cover::SetParentCoverGroup(CoverGroup& inGroup)
{
	m_ParentCoverGroup = inGroup;
}

void Cover::UpdateFlags(CoverData& ioData)
{
	if (!ioData.m_Cover)
	{
		return;
	}
	// The rating only adds bits, so old ones have to be cleared first. They stay cleared if the
	// brain or its root is gone. m_Value keeps its earlier rating.
	ioData.m_CoveredFlags = ioData.m_ShootFlags = 0;
	if (ioData.m_Brain && ioData.m_Brain->Memory().RootTransform)
	{
		GetBasicInfluence(*ioData.m_Cover, RootPositionOf(*ioData.m_Brain), &ioData, 1.0f, 1.0f);
	}
}

int Cover::CanShootAt(Cover* inCover, const engine::Vector3& inPosition)
{
	CoverData data;
	if (inCover != nullptr)
	{
		GetBasicInfluence(*inCover, inPosition, &data, 1.0f, 1.0f);
	}
	return data.m_ShootFlags;
}

Cover* Cover::SelectBetterLinkedCoverForShooting(const CoverDataList& inData, CoverDataList& outLinkedData)
{
	// Only the first entry's cover is read, so the list has to hold entries of one and the same
	// cover.
	Cover* const cover = inData.empty() ? nullptr : inData.front().m_Cover.Get();
	Cover* const linked = cover != nullptr ? cover->LinkedCover() : nullptr;
	if (linked == nullptr)
	{
		return cover;
	}
	float value = 0.0f;
	float linkedValue = 0.0f;
	for (const CoverData& data : inData)
	{
		if (!data.m_Brain || !data.m_Brain->Memory().RootTransform)
		{
			continue;
		}
		const engine::Vector3 enemy = RootPositionOf(*data.m_Brain);
		// Shooting counts double here, and occupancy and distance are left out. At equal
		// protection of 8, a centre shot gives 8 + 11.4 = 19.4 and a side-step shot 8 + 14 = 22,
		// so the cover with the side step wins.
		value += GetBasicInfluence(*cover, enemy, nullptr, 1.0f, 2.0f);
		CoverData& entry = outLinkedData.emplace_back();
		entry.m_Cover = *linked;
		entry.m_Brain = data.m_Brain;
		entry.m_Value = GetBasicInfluence(*linked, enemy, &entry, 1.0f, 2.0f);
		linkedValue += entry.m_Value;
	}
	// A tie keeps the original cover. outLinkedData is filled either way.
	return linkedValue > value ? linked : cover;
}
