/*
 * Switches a companion's brain on and off by listening to its HumanStatus from creation on:
 * destruction disables the brain, and healing that leaves health above zero enables it.
 */
#include "unused/ai/framework/FriendBrain_Component.h"

#include "engine/core/Fields.h"
#include "game/characters/health/HumanStatus.h"

namespace
{
const engine::Registration<FriendBrain_Component> FRIEND_BRAIN_COMPONENT("FriendBrain_Component");
} // namespace

void FriendBrain_Component::HandleCreated()
{
	HumanBrain_Component::HandleCreated();
	m_PlayerStatus = GetComponent<HumanStatus>();
	if (m_PlayerStatus)
	{
		m_PlayerStatus->OnDamageReceived.Add(this, &FriendBrain_Component::HandleDamage);
		m_PlayerStatus->OnDestruction.Add(this, &FriendBrain_Component::HandleDestruction);
	}
}

void FriendBrain_Component::HandleDamage(float inDamage, float, float, DestructionDefs::DamageType, const HitInfo*,
                                         bool)
{
	// Healing arrives as negative damage. An amount of -20 with 20 health enables the brain; with
	// health still at 0 it stays as it was.
	if (inDamage < 0.0f && m_PlayerStatus->ActualHP() > 0.0f)
	{
		SetEnabled(true);
	}
}

void FriendBrain_Component::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	SetEnabled(false);
}
