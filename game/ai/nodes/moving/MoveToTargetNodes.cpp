#include "game/ai/nodes/moving/MoveToTargetNodes.h"

#include "engine/core/Time.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/defs/match/GameMode.h"

#include <algorithm>
#include <cmath>

using engine::Vector3;

namespace
{

float TargetDistance(const HumanMemory& inMemory, const HumanMemory& inEnemy)
{
	return engine::Distance(RootPositionOf(inMemory), RootPositionOf(inEnemy));
}

} // namespace

void DesireMoveToTarget::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		AIUtils::SetNextTimeStamp(Resources()->NextMoveToNearSafeTimeStamp, *this, 3, 3);
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Slow);
		// Only set after winning: until then, it must not hold back other desires.
		TryWrite(Resources()->IsMovingToTarget, true);
	}
}

void DesireMoveToTarget::OnDesireLost()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsMovingToTarget, false);
	}
}

void DesireMoveToTarget::MoveToStop()
{
	AIUtils::MoveToStop(m_HumanMemory, *this, 1.25f);
}

bool DesireMoveToTarget::IsBrainCloseToAnySafe(const HumanMemory* inMemory, float inDistance, bool inOnlyPremium) const
{
	const HumanMemory* const memory = inMemory != nullptr ? inMemory : TargetHumanOf(m_HumanMemory);
	const auto& drills = AISafeHelper::ChosenDrills();
	return memory != nullptr && std::any_of(drills.begin(), drills.end(), [&](const engine::Ref<Drill>& inDrill) {
		       return inDrill && (!inOnlyPremium || inDrill->Difficulty() == Drill::DrillDifficulty::Premium) &&
		              engine::Distance(RootPositionOf(*memory), inDrill->Holder().Position()) < inDistance;
	       });
}

bool DesireMoveToTarget::CanMoveToTarget()
{
	constexpr float AT_MY_SAFE = 1.8f; // metres
	// Doesn't approach the enemy while reloading, nor its own grenade.
	if (Resources() == nullptr || Resources()->IsReactingOnFlash.GetValue() ||
	    Resources()->IsMovingToCover.GetValue() || Resources()->IsReloading.GetValue() ||
	    !AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		return false;
	}
	// There is nothing left to do at an open safe. Waiting there for a hidden enemy could take long.
	const engine::Ref<Drill>& drill = m_HumanMemory.Targets.RecommendedDrill.Value();
	if (drill && drill->State() != Drill::DrillState::Finished &&
	    engine::Distance(drill->Holder().Position(), RootPositionOf(m_HumanMemory)) < AT_MY_SAFE)
	{
		return false;
	}
	return AIUtils::HasTimeStampPassed(Resources()->NextMoveToTargetTimeStamp, *this);
}

// Casts a ray only in every second call, and returns the last result in between.
bool DesireMoveToTarget::IsInSight(const HumanMemory& inEnemy)
{
	const engine::SceneObject* const shootAt = inEnemy.GetShootAtTransform();
	if (m_RaycastCounter++ % 2 == 0 && shootAt != nullptr)
	{
		const Vector3 chest = ChestPositionOf(m_HumanMemory);
		m_PreviousRaycastResult = HasLineOfSight(chest, shootAt->Position(), SIGHT_LAYERS) &&
		                          !HasBulletOnlyObstacle(chest, shootAt->Position());
	}
	return m_PreviousRaycastResult;
}

void DesireMoveToTarget::OnTick(float)
{
	constexpr float SAME_FLOOR = 0.5f; // metres
	constexpr float ENEMY_AT_SAFE = 0.75f;
	constexpr float MIN_TUTORIAL_DISTANCE = 4.0f;
	m_ActualDesirability = 0;
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (!CanMoveToTarget() || enemy == nullptr)
	{
		return;
	}
	HumanResources& resources = *Resources();
	const bool isTutorial = AITutorialUtils::IsTutorialActive();
	const float distance = TargetDistance(m_HumanMemory, *enemy);
	if ((isTutorial && distance < MIN_TUTORIAL_DISTANCE) ||
	    (distance < ENEMY_AT_SAFE && IsBrainCloseToAnySafe(enemy, ENEMY_AT_SAFE, false)))
	{
		return;
	}

	const float heightDifference = std::abs(RootPositionOf(*enemy).Y - RootPositionOf(m_HumanMemory).Y);
	const bool isNear = distance < (isTutorial ? 1.0f : 5.5f) && heightDifference < SAME_FLOOR;
	TryWrite(resources.IsNearTarget, isNear);
	const bool isInSight = IsInSight(*enemy);
	if (isInSight && isNear)
	{
		if (resources.IsMovingToTarget.GetValue())
		{
			AIUtils::MoveToStop(m_HumanMemory, *this, 0.7f);
		}
		TryWrite(resources.LookTransform, enemy->GetShootAtTransform());
		TryWrite(resources.IsMovingToTarget, false);
		ScheduleNextMoves();
		return;
	}
	if (!isInSight || distance >= (isTutorial ? 1.5f : 7.0f))
	{
		TryWrite(resources.NextMoveToCoverTimeStamp, NO_TIME_STAMP);
		m_ActualDesirability = resources.IsMovingToTarget.GetValue() ? m_DesirabilityWhileMoving : m_Desirability;
		return;
	}
	ScheduleNextMoves();
	if (resources.IsMovingToTarget.GetValue())
	{
		MoveToStop();
	}
}

void DesireMoveToTarget::ScheduleNextMoves()
{
	constexpr float AT_PREMIUM_SAFE = 4.0f;      // metres
	constexpr float STAY_AT_PREMIUM_SAFE = 8.0f; // seconds
	HumanResources& resources = *Resources();
	if (resources.NextMoveToCoverTimeStamp.GetValue() == NO_TIME_STAMP && !AITutorialUtils::IsTutorialActive())
	{
		AIUtils::SetNextTimeStamp(resources.NextMoveToCoverTimeStamp, *this, 2, 3);
	}
	if (resources.NextGoBackTimeStamp.GetValue() == NO_TIME_STAMP)
	{
		const bool isAtPremium = IsBrainCloseToAnySafe(&m_HumanMemory, AT_PREMIUM_SAFE, true);
		AIUtils::SetNextTimeStamp(resources.NextGoBackTimeStamp, *this, 2, 2,
		                          isAtPremium ? STAY_AT_PREMIUM_SAFE : 0.0f);
	}
}

void BehaviorMoveToTarget::OnTick(float)
{
	if (!CanMove())
	{
		return;
	}
	HumanResources& resources = *Resources();
	StopLookingAtHiddenEnemy();
	if (resources.IsNearTarget.GetValue() && resources.NextMoveToCoverTimeStamp.GetValue() == NO_TIME_STAMP)
	{
		const bool isTutorial = AITutorialUtils::IsTutorialActive();
		AIUtils::SetNextTimeStamp(resources.NextMoveToCoverTimeStamp, *this, isTutorial ? 2 : 5, isTutorial ? 4 : 7);
	}
	if (m_HumanMemory.Targets.RecommendedTarget)
	{
		SetMovePosition(TargetHumanOf(m_HumanMemory));
		TryWrite(resources.IsInCover, false);
	}
}

void BehaviorMoveToTarget::SetMovePosition(const HumanMemory* inEnemy)
{
	if (inEnemy != nullptr)
	{
		TryWrite(Resources()->MovePosition, RootPositionOf(*inEnemy));
	}
}
