#include "game/ai/nodes/abilities/SentryGunNodes.h"

#include "game/characters/records/BasicBrain.h"

namespace
{

bool IsNoTarget(const DistanceInfo& inEntry)
{
	const BasicBrain& brain = *inEntry.Brain();
	return !brain.IsAlive() || brain.Type == GameDefs::EnemyType::TripMine || brain.Type == GameDefs::EnemyType::Drone;
}

} // namespace

void DesireSentryGunAttackShoot::OnTick(float)
{
	m_ActualDesirability = 0;
	if (Resources() != nullptr && DesireSoldierAttackShoot::GameStateAllowsShooting())
	{
		const bool isAttacking = Resources()->IsAttacking.GetValue() == EnemyDefs::AttackType::Shoot;
		const bool hasTarget = m_HumanMemory.Targets.RecommendedTarget.Get() != nullptr;
		m_ActualDesirability = isAttacking ? m_DesirabilityAttacking : hasTarget ? m_Desirability : 0;
	}
}

void DesireSentryGunAttackShoot::OnDesireLost()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->AttackShoot, false);
	}
}

void BehaviorSentryGunAttackShootRandomly::OnActivate()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->Aim, true);
	}
}

void BehaviorSentryGunAttackShootRandomly::OnDeactivate()
{
	if (Resources() == nullptr)
	{
		return;
	}
	TryWrite(Resources()->AttackShoot, false);
	if (!m_HumanMemory.Targets.RecommendedTarget)
	{
		TryWrite(Resources()->LookTransform, nullptr);
	}
}

void BehaviorSentryGunAttackShootRandomly::OnTick(float)
{
	if (Resources() == nullptr || !m_HumanMemory.RootTransform || !LockLookAndShot())
	{
		return;
	}
	HumanResources& resources = *Resources();
	const BehaviorSoldierAttackShoot::Target target = GetTarget();
	engine::SceneObject* shootAt = target.Brain != nullptr ? target.Brain->Memory().GetShootAtTransform() : nullptr;
	if (shootAt != nullptr && target.IsFar && target.IsObstructed)
	{
		resources.AttackShoot.SetValue(false, this);
		return;
	}
	const engine::Vector3 chest = ChestPositionOf(m_HumanMemory);
	const bool isSeen = shootAt != nullptr && HasLineOfSight(chest, shootAt->Position(), STATIC_SIGHT_LAYERS) &&
	                    !HasBulletOnlyObstacle(chest, shootAt->Position());
	resources.LookTransform.SetValue(isSeen ? shootAt : nullptr, this);
	resources.AttackShoot.SetValue(isSeen, this);
	if (shootAt != nullptr)
	{
		TryWrite(resources.Aim, true);
	}
	if (shootAt != nullptr && !target.IsFar && !target.IsObstructed)
	{
		target.Brain->Memory().LastSeenPosition = shootAt->Position();
	}
}

BehaviorSoldierAttackShoot::Target BehaviorSentryGunAttackShootRandomly::GetTarget()
{
	return BehaviorSoldierAttackShoot::ChooseTarget(m_HumanMemory, m_CachedResult, IsNoTarget,
	                                                [this] { return GetNotObstructedBrain(); });
}

BasicBrain* BehaviorSentryGunAttackShootRandomly::GetNotObstructedBrain()
{
	const engine::SceneObject* barrel = m_HumanMemory.GetShootAtTransform();
	const engine::Vector3 origin = barrel != nullptr ? barrel->Position() : RootPositionOf(m_HumanMemory);
	return BehaviorSoldierAttackShoot::FindInSight(m_CachedResult, origin);
}

void BehaviorSentryGunIdle::OnTick(float)
{
	if (Resources() != nullptr && LockLookAndShot())
	{
		Resources()->AttackShoot.SetValue(false, this);
		Resources()->LookTransform.SetValue(nullptr, this);
	}
}
