#include "game/ai/nodes/abilities/SentryGunNodes.h"

#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>

using engine::Vector3;

namespace
{

constexpr float ARMS_REACH2 = 2.0f * 2.0f;
constexpr float FAR_ENEMY2 = 17.0f * 17.0f;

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
		Offer(Resources()->AttackShoot, false);
	}
}

void BehaviorSentryGunAttackShootRandomly::OnActivate()
{
	if (Resources() != nullptr)
	{
		Offer(Resources()->Aim, true);
	}
}

void BehaviorSentryGunAttackShootRandomly::OnDeactivate()
{
	if (Resources() == nullptr)
	{
		return;
	}
	Offer(Resources()->AttackShoot, false);
	if (!m_HumanMemory.Targets.RecommendedTarget)
	{
		Offer(Resources()->LookTransform, nullptr);
	}
}

void BehaviorSentryGunAttackShootRandomly::OnTick(float)
{
	if (Resources() == nullptr || !m_HumanMemory.RootTransform || !LockLookAndShot())
	{
		return;
	}
	HumanResources& resources = *Resources();
	const Target target = GetTarget();
	engine::SceneObject* shootAt = target.Brain != nullptr ? target.Brain->Memory().GetShootAtTransform() : nullptr;
	if (shootAt != nullptr && target.IsFar && target.IsObstructed)
	{
		resources.AttackShoot.SetValue(false, this);
		return;
	}
	const bool isSeen =
	    shootAt != nullptr && IsSightFree(ChestPositionOf(m_HumanMemory), shootAt->Position(), STATIC_SIGHT_LAYERS);
	resources.LookTransform.SetValue(isSeen ? shootAt : nullptr, this);
	resources.AttackShoot.SetValue(isSeen, this);
	if (shootAt != nullptr)
	{
		Offer(resources.Aim, true);
	}
	if (shootAt != nullptr && !target.IsFar && !target.IsObstructed)
	{
		target.Brain->Memory().LastSeenPosition = shootAt->Position();
	}
}

BehaviorSentryGunAttackShootRandomly::Target BehaviorSentryGunAttackShootRandomly::GetTarget()
{
	Target target;
	const TeamAIManager* manager = TeamAIManager_Component::Instance();
	m_CachedResult.clear();
	if (manager != nullptr)
	{
		manager->GetMyEnemiesInRange(m_HumanMemory.AI_ID.Side, *m_HumanMemory.RootTransform, TeamAIManager::NO_LIMIT,
		                             m_CachedResult);
	}
	std::erase_if(m_CachedResult, IsNoTarget);
	if (m_CachedResult.empty())
	{
		return target;
	}
	std::sort(m_CachedResult.begin(), m_CachedResult.end(),
	          [](DistanceInfo& inA, DistanceInfo& inB) { return inA.Distance2() < inB.Distance2(); });
	DistanceInfo& nearest = m_CachedResult.front();
	target.IsFar = nearest.Distance2() > FAR_ENEMY2;
	target.Brain = nearest.Distance2() <= ARMS_REACH2 ? nearest.Brain() : GetNotObstructedBrain();
	target.IsObstructed = target.Brain == nullptr;
	if (target.IsObstructed)
	{
		target.Brain = nearest.Brain();
	}
	return target;
}

// The nearest first.
BasicBrain* BehaviorSentryGunAttackShootRandomly::GetNotObstructedBrain()
{
	const engine::SceneObject* barrel = m_HumanMemory.GetShootAtTransform();
	const Vector3 origin = barrel != nullptr ? barrel->Position() : RootPositionOf(m_HumanMemory);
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
