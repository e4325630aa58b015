#include "game/ai/framework/BaseBrain_Component.h"

#include "engine/core/Fields.h"
#include "game/ai/framework/BasicBrain.h"
#include "game/ai/framework/TeamAIManager.h"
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

void BaseBrain_Component::HandleCreated()
{
	m_Brain = CreateBrain(m_Type, m_Side);
	SetupMemory(*m_Brain);
	m_Brain->SetIsValid(true);
}

void BaseBrain_Component::SetupMemory(BasicBrain& outBrain)
{
	BaseMemory& memory = outBrain.Memory();
	memory.OwnerBrain = outBrain;
	memory.ObjectStatus = GetComponentInParents<ObjectStatus>();
	memory.RootTransform = Holder().Parent() != nullptr ? Holder().Parent() : &Holder();
}

void BaseBrain_Component::HandleEnabled()
{
	m_Brain->SetIsActive(true);
	if (TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->RegisterBrain(*m_Brain);
	}
}

void BaseBrain_Component::HandleDisabled()
{
	m_Brain->SetIsActive(false);
	if (TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->UnregisterBrain(*m_Brain);
	}
}

void BaseBrain_Component::HandleDestroyed()
{
	m_Brain->SetIsValid(false);
}
