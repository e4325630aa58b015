#include "game/ai/framework/BaseBrain_Component.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/controllers/AIController.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/perception/HearEngine.h"
#include "game/ai/perception/SightEngine.h"
#include "game/characters/health/ObjectStatus.h"

BaseBrain_Component::BaseBrain_Component() = default;
BaseBrain_Component::~BaseBrain_Component() = default;

void BaseBrain_Component::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Side", &BaseBrain_Component::m_Side);
	outType.Field("m_Type", &BaseBrain_Component::m_Type);
}

BaseMemory* BaseBrain_Component::GetMemory() const
{
	return m_Brain != nullptr ? &m_Brain->Memory() : nullptr;
}

void BaseBrain_Component::SetSide(TeamAIDefs::Side inSide)
{
	m_Side = inSide;
	if (m_Brain != nullptr)
	{
		m_Brain->Memory().AI_ID.Side = inSide;
	}
}

// A scene may lack any of the managers. Then its brains don't tick, or don't notice enemies.
void BaseBrain_Component::HandleCreated()
{
	m_Brain = CreateBrain(m_Type, m_Side);
	SetupMemory(*m_Brain);
	m_Brain->SetIsValid(true);
	m_Manager = BrainManager_Component::Instance();
	if (m_Manager)
	{
		const engine::Ref<AIController> body = GetComponentInParents<AIController>();
		m_Manager->RegisterBrain(m_Brain, [body] {
			if (body)
			{
				body->UnlockInternalResources();
			}
		});
	}
}

void BaseBrain_Component::SetupMemory(BasicBrain& outBrain)
{
	BaseMemory& memory = outBrain.Memory();
	memory.Initialize();
	memory.OwnerBrain = outBrain;
	memory.ObjectStatus = GetComponentInParents<ObjectStatus>();
	memory.RootTransform = Holder().Parent() != nullptr ? Holder().Parent() : &Holder();
	memory.CharacterController = GetComponentInParents<engine::CharacterController>();
}

void BaseBrain_Component::HandleEnabled()
{
	if (m_Manager)
	{
		m_Manager->ActivateBrain(*m_Brain);
	}
	Listen(m_Brain->OnEventNotification, &BaseBrain_Component::BrainOnEventNotification);
	if (TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->RegisterBrain(*m_Brain);
	}
	if (m_Brain->Type != GameDefs::EnemyType::Empty && m_Brain->GetID().Side != TeamAIDefs::Side::Neutral)
	{
		SightEngine::RegisterForSightEvents(*m_Brain);
		if (HearEngine* ears = HearEngine::Instance())
		{
			ears->RegisterForHearEvents(*m_Brain);
		}
		if (ObjectStatus* status = m_Brain->Memory().ObjectStatus.Get())
		{
			Listen(status->OnDamageReceived, &BaseBrain_Component::ObjectStatusOnDamageReceived);
		}
	}
	m_Brain->SetIsActive(true);
}

void BaseBrain_Component::HandleDisabled()
{
	if (m_Brain == nullptr)
	{
		return;
	}
	m_Brain->Memory().Initialize();
	m_Brain->SetIsActive(false);
	if (TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->UnregisterBrain(*m_Brain);
	}
	UnregisterSoundAndSightEvents();
	if (m_Manager)
	{
		m_Manager->DeactivateBrain(*m_Brain);
	}
}

void BaseBrain_Component::HandleDestroyed()
{
	if (m_Brain == nullptr)
	{
		return;
	}
	m_Brain->Memory().Release();
	if (m_Manager)
	{
		m_Manager->DestroyBrain(*m_Brain);
	}
	m_Brain->SetIsValid(false);
}

// Sight and hearing are only needed for the first alert. From then on, the squad assigns targets.
void BaseBrain_Component::BrainOnEventNotification(BasicBrain&, BasicBrain::EventType)
{
	UnregisterSoundAndSightEvents();
}

void BaseBrain_Component::ObjectStatusOnDamageReceived(float, float, float, DestructionDefs::DamageType, const HitInfo*,
                                                       bool)
{
	UnregisterDamageEvents();
	BrainOnEventNotification(*m_Brain, BasicBrain::EventType::Damage);
}

void BaseBrain_Component::UnregisterSoundAndSightEvents()
{
	SightEngine::Unregister(*m_Brain);
	if (HearEngine* ears = HearEngine::Instance())
	{
		ears->Unregister(*m_Brain);
	}
}

void BaseBrain_Component::UnregisterDamageEvents()
{
	if (ObjectStatus* status = m_Brain->Memory().ObjectStatus.Get())
	{
		status->OnDamageReceived.Remove(this, &BaseBrain_Component::ObjectStatusOnDamageReceived);
	}
}
