#include "game/ai/framework/PlayerBrain_Component.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/PlayerStatus.h"

namespace
{
const engine::Registration<PlayerBrain_Component> PLAYER_BRAIN_COMPONENT("PlayerBrain_Component");
} // namespace

void PlayerBrain_Component::Describe(engine::TypeDescription& outType)
{
	HumanBrain_Component::Describe(outType);
	outType.Field("m_PlayerStatus", &PlayerBrain_Component::m_PlayerStatus);
}

void PlayerBrain_Component::HandleCreated()
{
	HumanBrain_Component::HandleCreated();
	if (m_PlayerStatus)
	{
		m_PlayerStatus->OnDestruction.Add(this, &PlayerBrain_Component::PlayerStatusOnDestruction);
		m_PlayerStatus->OnReset.Add(this, &PlayerBrain_Component::PlayerStatusOnRevive);
	}
	// STAND-IN: the chest of a first-person model, once its camera has been loaded, is what others aim at here.
}

void PlayerBrain_Component::HandleDestroyed()
{
	HumanBrain_Component::HandleDestroyed();
	if (m_PlayerStatus)
	{
		m_PlayerStatus->OnDestruction.Remove(this, &PlayerBrain_Component::PlayerStatusOnDestruction);
		m_PlayerStatus->OnReset.Remove(this, &PlayerBrain_Component::PlayerStatusOnRevive);
	}
}

void PlayerBrain_Component::SetupMemory(BasicBrain& outBrain)
{
	HumanBrain_Component::SetupMemory(outBrain);
	const auto* body = m_PlayerStatus ? m_PlayerStatus->GetComponent<engine::CharacterController>() : nullptr;
	if (body != nullptr)
	{
		outBrain.SizeRadius = body->Radius();
	}
}

void PlayerBrain_Component::PlayerStatusOnDestruction(float inRemainingHP, DestructionDefs::DamageType, const HitInfo*)
{
	SetEnabled(false);
	if (inRemainingHP <= 0.0f)
	{
		EnableCollisions(false);
	}
}

void PlayerBrain_Component::PlayerStatusOnRevive()
{
	SetEnabled(true);
	EnableCollisions(true);
}

void PlayerBrain_Component::EnableCollisions(bool inIsEnabled)
{
	if (auto* body = m_PlayerStatus->GetComponent<engine::CharacterController>())
	{
		body->SetEnabled(inIsEnabled);
	}
}
