#include "game/ai/nodes/objectives/GoBackNodes.h"

#include "engine/core/Time.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/objectives/AIUtils.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using engine::Vector3;

void DesireGoBack::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		AIUtils::SetNextTimeStamp(Resources()->NextMoveToNearSafeTimeStamp, *this, 3, 3);
		AIUtils::SetNextTimeStamp(Resources()->NextGoBackTimeStamp, *this, 4, 6);
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Slow);
	}
	m_LastWinTimestamp = std::max(m_LastWinTimestamp, engine::Time::Now());
}

void DesireGoBack::OnDesireLost()
{
	m_LastLooseTimestamp = std::max(m_LastLooseTimestamp, engine::Time::Now());
}

bool DesireGoBack::IsTimeToRest() const
{
	constexpr double KEEP_TIME = 5.0;
	constexpr double REST_TIME = 1.5;
	const double now = engine::Time::Now();
	if (IsRunning())
	{
		return now - m_LastWinTimestamp > KEEP_TIME;
	}
	return m_LastLooseTimestamp >= 0.0 && now - m_LastLooseTimestamp < REST_TIME;
}

bool DesireGoBack::IsAtSafe() const
{
	constexpr float AT_SAFE = 1.8f; // metres
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const auto isAt = [&](const engine::Ref<Drill>& inDrill) {
		return inDrill && engine::Distance(inDrill->Holder().Position(), me) < AT_SAFE;
	};
	const auto& drills = AISafeHelper::ChosenDrills();
	return isAt(m_HumanMemory.Targets.RecommendedDrill.Value()) || std::any_of(drills.begin(), drills.end(), isAt);
}

void DesireGoBack::OnTick(float)
{
	// Metres. A character who reloads in the open can't shoot back, and wants more distance.
	const bool isDefenceless = Resources() != nullptr && AIUtils::IsReloadingInOpen(*Resources());
	const float farEnough = isDefenceless ? 15.0f : 7.25f;
	const float minAllowedDistance = isDefenceless ? 14.0f : 5.0f;
	constexpr float FORCE_DISTANCE = 1.0f;
	constexpr float RAY_ADDITION = 0.005f;
	m_ActualDesirability = 0;
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if ((IsTimeToRest() && !isDefenceless) || Resources() == nullptr || enemy == nullptr ||
	    Resources()->IsReactingOnFlash.GetValue() || IsAtSafe())
	{
		return;
	}
	HumanResources& resources = *Resources();
	const float distance = engine::Distance(RootPositionOf(m_HumanMemory), RootPositionOf(*enemy));
	// The time stamp that a retreat sets delays the next retreat, not the current one.
	if ((distance > FORCE_DISTANCE && !IsRunning() && !isDefenceless &&
	     !AIUtils::HasTimeStampPassed(resources.NextGoBackTimeStamp, *this)) ||
	    resources.IsMovingToCover.GetValue() || resources.IsMovingToTarget.GetValue())
	{
		return;
	}

	const bool isFar = distance >= farEnough;
	TryWrite(resources.IsFarEnoughFromTarget, isFar);
	if (isFar)
	{
		return;
	}
	m_ActualDesirability = resources.IsMovingBack.GetValue() ? m_DesirabilityWhileMoving : 0;
	const Vector3 myChest = ChestPositionOf(m_HumanMemory);
	const Vector3 itsChest = ChestPositionOf(*enemy);
	const float chestDistance = engine::Distance(myChest, itsChest);
	const bool isTooClose =
	    chestDistance < FORCE_DISTANCE ||
	    (chestDistance <= minAllowedDistance && HasLineOfSight(myChest, itsChest, SIGHT_LAYERS, RAY_ADDITION));
	if (isTooClose)
	{
		m_ActualDesirability = m_ActualDesirability != 0 ? m_ActualDesirability : m_Desirability;
		AIUtils::SetNextTimeStamp(resources.NextMoveToTargetTimeStamp, *this, 3, 4);
	}
	TryWrite(resources.IsMovingBack, isTooClose);
}

void BehaviorGoBack::OnActivate()
{
	m_LastFurthestPoint = {}; // left over from the last retreat
}

void BehaviorGoBack::OnTick(float)
{
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (CanMove() && enemy != nullptr && !Resources()->IsFarEnoughFromTarget.GetValue())
	{
		UpdateMovePosition(*enemy);
		++m_FrameCounter;
	}
}

void BehaviorGoBack::SetMovementPosition(Resource<Vector3>& ioMovePosition, const Vector3& inTarget)
{
	TryWrite(ioMovePosition, inTarget);
}

void BehaviorGoBack::UpdateMovePosition(const HumanMemory& inEnemy)
{
	constexpr float UPDATE_AT_ONCE = 1.5f; // metres
	constexpr float SAME_DIRECTION = 0.75f;
	const Vector3 chest = ChestPositionOf(m_HumanMemory);
	const Vector3 enemy = ChestPositionOf(inEnemy);
	if (engine::Distance(chest, enemy) < UPDATE_AT_ONCE || m_LastFurthestPoint == Vector3::Zero() ||
	    m_FrameCounter % 2 == 0)
	{
		const Vector3 retreat = FindRetreat(inEnemy);
		m_LastFurthestPoint = retreat == Vector3::Zero() ? m_LastFurthestPoint : retreat;
	}
	const Vector3 way = FlatDirection(m_LastFurthestPoint - chest);
	if (!(m_LastFurthestPoint == Vector3::Zero()) && engine::Dot((enemy - chest).Normalized(), way) <= SAME_DIRECTION)
	{
		SetMovementPosition(Resources()->MovePosition, m_LastFurthestPoint);
		TryWrite(Resources()->LookTransform, inEnemy.ChestTransform);
	}
}

// Returns a place to retreat to, or zero.
Vector3 BehaviorGoBack::FindRetreat(const HumanMemory& inEnemy) const
{
	constexpr float FORCE_RAYCAST_DISTANCE = 2.0f; // metres
	constexpr float CLOSE_TO_ENEMY = 1.5f;
	constexpr float FURTHER_THAN = 3.5f;
	const Vector3 enemy = ChestPositionOf(inEnemy);
	const float heightOffset = std::abs(RootPositionOf(inEnemy).Y - enemy.Y);
	if (AIUtils::IsReloadingInOpen(*Resources()))
	{
		if (const Vector3 hidden = FindHiddenPlace(enemy); !(hidden == Vector3::Zero()))
		{
			return hidden;
		}
	}
	const std::vector<Vector3> candidates = GetPositionsAwayFrom(inEnemy);
	const Vector3 furthest =
	    AIUtils::GetFurthestNonObstructedPoint(m_HumanMemory, enemy, heightOffset, candidates, FORCE_RAYCAST_DISTANCE);
	if (furthest == Vector3::Zero() || engine::Distance(furthest, enemy) >= CLOSE_TO_ENEMY)
	{
		return furthest;
	}
	const auto further = std::find_if(candidates.begin(), candidates.end(), [&](const Vector3& inPoint) {
		return engine::Distance(inPoint + Vector3::Up() * heightOffset, enemy) > FURTHER_THAN;
	});
	return further != candidates.end() ? *further : Vector3::Zero();
}

// Returns the nearest place within a few steps that the enemy can't see, or zero.
Vector3 BehaviorGoBack::FindHiddenPlace(const Vector3& inEnemyChest) const
{
	constexpr float POINT_COUNT = 4.0f;
	constexpr float TOWARDS_ENEMY = 0.5f;
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const Vector3 chest = ChestPositionOf(m_HumanMemory);
	const Vector3 towards = FlatDirection(inEnemyChest - chest);
	for (const float steps : {1.5f, 3.0f, 4.5f}) // metres
	{
		for (const Vector3& place : AIUtils::GetPositionsAroundOnNavmesh(me, steps, POINT_COUNT))
		{
			const Vector3 eye = place + chest - me;
			if (engine::Dot(FlatDirection(place - me), towards) < TOWARDS_ENEMY &&
			    !HasLineOfSight(eye, inEnemyChest, SIGHT_LAYERS) && HasLineOfSight(chest, eye, STATIC_SIGHT_LAYERS))
			{
				return place;
			}
		}
	}
	return {};
}

std::vector<Vector3> BehaviorGoBack::GetPositionsAwayFrom(const HumanMemory& inEnemy) const
{
	constexpr float RADIUS = 1.5f; // metres
	constexpr float STEP = std::numbers::pi_v<float> / 4.0f;
	constexpr float A_STEP = 0.6f;
	// With its back to the wall, a character who is reloading may also step aside.
	const float leastAway = AIUtils::IsReloadingInOpen(*Resources()) ? -0.1f : 0.5f;
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const Vector3 away = (me - RootPositionOf(inEnemy)).Normalized();
	std::vector<Vector3> points = AIUtils::CircleAroundVector3(me, RADIUS, STEP);
	std::erase_if(points,
	              [&](const Vector3& inPoint) { return engine::Dot(away, (inPoint - me).Normalized()) < leastAway; });
	points = AIUtils::SnapToNavmesh(points);
	// Points behind a wall snap back to the character's own position.
	std::erase_if(points, [&](const Vector3& inPoint) { return engine::Distance(inPoint, me) < A_STEP; });
	return points;
}
