#include "game/ai/nodes/combat/ReloadNodes.h"

#include "engine/core/Time.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/characters/records/BasicBrain.h"
#include "game/fx/audio/SoldierAudioManager.h"

#include <algorithm>
#include <limits>

using MoveSpeed = EnemyDefs::ActualHumanMoveSpeed;

void DesireReload::WalkSlowly()
{
	TryWrite(Resources()->MoveSpeed, AITutorialUtils::IsTutorialActive() ? MoveSpeed::ReallySlow : MoveSpeed::Slow);
}

void DesireReload::OnTick(float)
{
	if (Resources() == nullptr)
	{
		m_ActualDesirability = 0;
		return;
	}
	const bool canReload = Resources()->CanReload.GetValue() || (Resources()->IsMagazineLow.GetValue() && IsQuiet());
	if (Resources()->IsReloading.GetValue() || !canReload)
	{
		m_ActualDesirability = Resources()->IsReloading.GetValue() ? m_DesirabilityReloading : 0;
		m_ReloadEnabledTimestamp = Resources()->IsReloading.GetValue() ? m_ReloadEnabledTimestamp : -1.0;
		m_LastScore = m_ActualDesirability;
		WalkSlowly();
		return;
	}
	if (!IsWindowOpen())
	{
		m_ActualDesirability = 0;
		return;
	}
	m_ActualDesirability = m_Desirability;

	// The speed is locked for the rest of the tick.
	if (m_ActualDesirability >= m_LastScore)
	{
		if (m_ActualDesirability > 0)
		{
			LockAndSet(Resources()->MoveSpeed, MoveSpeed::Slow);
		}
	}
	else if (AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		LockAndSet(Resources()->MoveSpeed, MoveSpeed::Fast);
	}
	m_LastScore = m_ActualDesirability;
}

bool DesireReload::IsQuiet()
{
	constexpr float CLOSE_ENEMY_RANGE = 8.0f; // metres
	constexpr float SIGHT = 25.0f;
	HasEnemyInRange(m_HumanMemory, SIGHT, m_CachedDistanceInfo);
	return std::none_of(m_CachedDistanceInfo.begin(), m_CachedDistanceInfo.end(), [this](DistanceInfo& inEnemy) {
		if (!inEnemy.Brain()->IsAlive() || inEnemy.Brain()->Type == GameDefs::EnemyType::TripMine)
		{
			return false;
		}
		const engine::SceneObject* const chest = inEnemy.Brain()->Memory().GetShootAtTransform();
		return inEnemy.Distance() < CLOSE_ENEMY_RANGE ||
		       (chest != nullptr && HasLineOfSight(ChestPositionOf(m_HumanMemory), chest->Position(), SIGHT_LAYERS));
	});
}

// If no reload has begun in time, the desire gives way for one tick and starts again.
bool DesireReload::IsWindowOpen()
{
	constexpr double WINDOW = 1.5; // seconds
	const double now = engine::Time::Now();
	if (m_ReloadEnabledTimestamp < 0.0)
	{
		m_ReloadEnabledTimestamp = now;
	}
	if (now <= m_ReloadEnabledTimestamp + WINDOW)
	{
		return true;
	}
	m_ReloadEnabledTimestamp = -1.0;
	return false;
}

void DesireReloadInCover::OnTick(float)
{
	constexpr float ENEMY_NEAR = 4.0f; // metres
	m_ActualDesirability = 0;
	if (Resources() == nullptr)
	{
		return;
	}
	if (Resources()->IsReloading.GetValue())
	{
		m_ActualDesirability = m_DesirabilityReloading;
	}
	else if (Resources()->IsInCover.GetValue() && Resources()->CanReload.GetValue() &&
	         !HasEnemyInRange(m_HumanMemory, ENEMY_NEAR, m_CachedDistanceInfo))
	{
		m_ActualDesirability = m_Desirability;
	}
}

void BehaviorReload::OnActivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackShoot, false);
	}
	RequestReload(0.8);
}

void BehaviorReload::RequestReload(double inSeconds)
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->Reload, true);
	}
	m_StopReloadingTimeStamp = engine::Time::Now() + inSeconds;
	SoldierAudioManager::PlaySound(HumanAudioHolder::Category::Reloading, m_HumanMemory.Audio.AudioHolder.Get());
}

void BehaviorReload::OnTick(float)
{
	if (Resources() == nullptr)
	{
		return;
	}
	if (engine::Time::Now() > m_StopReloadingTimeStamp)
	{
		TryWrite(Resources()->Reload, false);
		m_StopReloadingTimeStamp = std::numeric_limits<double>::max();
	}
	TryWrite(Resources()->LeanPose, EnemyDefs::LeanPose::None);
	KeepEyesOnEnemy();
}

// Keeps looking at a visible enemy, also on the way to a cover.
void BehaviorReload::KeepEyesOnEnemy()
{
	const auto target =
	    BehaviorSoldierAttackShoot::ChooseTarget(m_HumanMemory, m_Enemies, &BehaviorSoldierAttackShoot::IsMine, [this] {
		    return BehaviorSoldierAttackShoot::FindInSight(m_Enemies, ChestPositionOf(m_HumanMemory));
	    });
	if (!target.IsObstructed)
	{
		LockAndSet(Resources()->LookTransform, target.Brain->Memory().GetShootAtTransform());
	}
}

void BehaviorReload::OnDeactivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->Reload, false);
	}
}
