/*
 * Steers a character to its recommended cover, tick by tick, by writing move, look and aim values
 * into its resources. Each tick has to pass PrepareMove; SetupTargetPosition then renews the
 * destination and the in-cover state and reports whether the cover is close. The plain behaviour
 * uses that answer to set speed, look and aim, the near-safe variant to turn the character round.
 * OnActivate runs first, since it resets the remembered target and the tick count.
 */
#include "game/ai/cover/GroundCover.h"
#include "game/ai/cover/MoveToCoverNodes.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/BasicBrain.h"

using engine::Vector3;
using MoveSpeed = EnemyDefs::ActualHumanMoveSpeed;

void BehaviorMoveToCover::OnActivate()
{
	m_OldTarget = {};
	m_TicksAfterActivate = 0;
	m_HumanMemory.Targets.RecommendedTargetPosition = {};
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsInCover, false);
	}
}

bool BehaviorMoveToCover::PrepareMove()
{
	// SelectMoveSpeed and both OnTick methods use Resources() without a check of their own, so
	// they rely on this one.
	if (Resources() == nullptr)
	{
		return false;
	}
	// The old count is compared before it goes up: the first call that gets here sees 0 and the
	// second sees 1, so the speed is chosen once per activation, on the second.
	if (m_TicksAfterActivate++ == 1)
	{
		SelectMoveSpeed();
	}
	return CanMove();
}

void BehaviorMoveToCover::OnTick(float)
{
	if (PrepareMove())
	{
		const bool isNear = SetupTargetPosition();
		StopLookingAtHiddenEnemy();
		// Comes after SetupTargetPosition, which has just refreshed IsInCover.
		TryWrite(Resources()->IsMovingToCover, !Resources()->IsInCover.GetValue());
		SetupMoveResources(isNear);
	}
}

void BehaviorMoveToCover::SelectMoveSpeed()
{
	constexpr float FAR_COVER = 3.0f; // metres
	constexpr float FAR_ENEMY = 15.0f;
	const GroundCover* const cover = m_HumanMemory.Targets.RecommendedCover.Value().Get();
	const BasicBrain* const enemy = m_HumanMemory.Targets.RecommendedTarget.Get();
	if (cover == nullptr)
	{
		return;
	}
	LockAndSet(Resources()->MoveSpeed, MoveSpeed::Slow);
	const Vector3 chest = ChestPositionOf(m_HumanMemory);
	if (m_Settings.SetupLookDirection && engine::Distance(cover->Position(), chest) > FAR_COVER && enemy != nullptr &&
	    engine::Distance(RootPositionOf(enemy->Memory()), chest) > FAR_ENEMY)
	{
		TryWrite(Resources()->LookDirection, Vector3::Zero());
		TryWrite(Resources()->LookTransform, nullptr);
	}
}

bool BehaviorMoveToCover::SetupTargetPosition()
{
	constexpr float NEAR_COVER = 1.0f; // metres
	const GroundCover* const cover = m_HumanMemory.Targets.RecommendedCover.Value().Get();
	if (cover == nullptr)
	{
		return false;
	}
	const Vector3 position = cover->Position();
	if (!(position == m_OldTarget))
	{
		m_HumanMemory.Targets.IsInValidPosition.SetValue(true);
		m_OldTarget = position;
	}
	// In every tick, because a throw or a shot at a mine may have stopped the character on its way.
	Resources()->MovePosition.SetValue(position, this);
	// Without this lock the result is false, so the caller takes the far-away branch even beside
	// the cover.
	if (!Resources()->IsInCover.TryToLock(this))
	{
		return false;
	}
	const Vector3 me = RootPositionOf(m_HumanMemory);
	Resources()->IsInCover.SetValue(cover->IsPlaceOf(me), this);
	// This limit is wider than that of IsPlaceOf, whose squared 0.1 is about 0.32 m: at 0.5 m the
	// character is near but not yet in cover.
	return engine::Distance(position, me) < NEAR_COVER;
}

void BehaviorMoveToCover::SetupMoveResources(bool inIsNear)
{
	constexpr float BADLY_HURT = 0.3f;
	HumanResources& resources = *Resources();
	const ObjectStatus* const status = m_HumanMemory.ObjectStatus.Get();
	if (inIsNear)
	{
		if (AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
		{
			TryWrite(resources.MoveSpeed, MoveSpeed::Fast);
		}
		const BasicBrain* const enemy = m_HumanMemory.Targets.RecommendedTarget.Get();
		if (enemy != nullptr && !m_Settings.ForceAimToFalse && m_Settings.SetupLookDirection &&
		    enemy->Memory().GetShootAtTransform() != nullptr)
		{
			TryWrite(resources.LookTransform, nullptr);
		}
	}
	else if (status != nullptr && status->ActualHP() < BADLY_HURT * status->MaximumHP())
	{
		if (m_Settings.SetupLookDirection)
		{
			TryWrite(resources.LookTransform, nullptr);
		}
		TryWrite(resources.Aim, false);
	}
	TryWrite(resources.LookDirection, Vector3::Zero());
}

void BehaviorMoveToCoverNearSafe::OnTick(float)
{
	if (PrepareMove())
	{
		const bool isNear = SetupTargetPosition();
		TryWrite(Resources()->IsAfterMovingToCoverNearSafe, true);
		if (isNear)
		{
			// Turns its back to the obstacle.
			TryWrite(Resources()->IsMovingToCover, false);
			TryWrite(Resources()->LookTransform, nullptr);
			// isNear is true only if SetupTargetPosition found a cover in this tick, so the
			// pointer is not null here.
			TryWrite(Resources()->LookDirection, m_HumanMemory.Targets.RecommendedCover.Value()->Forward() * -1.0f);
		}
		else
		{
			TryWrite(Resources()->LookDirection, Vector3::Zero()); // looks along the path, not at the safe
		}
	}
}
