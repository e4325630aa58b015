#include "unused/weapons/bots/HumanObjectThrower.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/core/scene/NetworkingUtilities.h"

void HumanObjectThrower::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TemplateToThrow", &HumanObjectThrower::m_TemplateToThrow);
	outType.Field("m_ThrowFrom", &HumanObjectThrower::m_ThrowFrom);
	outType.Field("m_EnemyInitializer", &HumanObjectThrower::m_EnemyInitializer);
	outType.Field("m_ThrowSound", &HumanObjectThrower::m_ThrowSound);
}

void HumanObjectThrower::HandleCreated()
{
	if (m_EnemyInitializer)
	{
		m_HumanAnimator = dynamic_cast<HumanAnimator*>(m_EnemyInitializer->AnimatorBase());
		m_HumanBrain = dynamic_cast<HumanBrain*>(m_EnemyInitializer->Brain());
	}
	SetupObject();
}

void HumanObjectThrower::SetupObject()
{
	if (!m_TemplateToThrow)
	{
		return;
	}
	if (NetworkingUtilities::IsMultiplayerRunning() && NetworkingUtilities::IsServer() &&
	    engine::EntityTemplates::IdOf(m_TemplateToThrow.Path()) != 0)
	{
		// The entity stays detached, and so invisible to clients, until it is thrown.
		engine::NetEntity& entity = engine::Network::Instantiate(m_TemplateToThrow);
		entity.Detach();
		m_ObjectToThrow = &entity.Holder();
		return;
	}
	m_ObjectToThrow = m_TemplateToThrow.Instantiate();
}

void HumanObjectThrower::PlayThrowSound() const
{
	if (m_ThrowSound)
	{
		m_ThrowSound->Play();
	}
}

bool HumanObjectThrower::IsBrainActive() const
{
	return m_HumanBrain && m_HumanBrain->IsActive();
}
