/*
 * Makes a pooled enemy reusable by resetting the components that it found at creation. Activation
 * restarts the statuses, then the animator and the ragdoll, and only then shows the object.
 * Deactivation hides it before the base class handles the return.
 */
#include "unused/characters/models/PooledEnemy.h"

#include "engine/core/ComponentType.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/ragdoll/RagdollSwitcher.h"

namespace
{
const engine::Registration<PooledEnemy> POOLED_ENEMY_REGISTRATION("PooledEnemy");
} // namespace

void PooledEnemy::HandleCreated()
{
	PooledComponent::HandleCreated();
	for (ObjectStatus* status : Holder().GetComponentsInChildren<ObjectStatus>(true))
	{
		m_HumanStatuses.emplace_back(status);
	}
	m_Human = GetComponent<HumanAnimator>();
	m_RagdollSwitcher = GetComponent<RagdollSwitcher>();
}

void PooledEnemy::Restart()
{
	for (const engine::Ref<ObjectStatus>& status : m_HumanStatuses)
	{
		if (status)
		{
			status->Restart();
		}
	}
	if (m_Human)
	{
		m_Human->Restart();
	}
	if (m_RagdollSwitcher)
	{
		m_RagdollSwitcher->Restart();
	}
}

void PooledEnemy::Activate()
{
	// Comes before SetActive, so that a reused enemy doesn't appear in the state in which it was
	// left.
	Restart();
	Holder().SetActive(true);
	PooledComponent::Activate();
}

void PooledEnemy::Deactivate(bool inReturnToPool)
{
	Holder().SetActive(false);
	PooledComponent::Deactivate(inReturnToPool);
}
