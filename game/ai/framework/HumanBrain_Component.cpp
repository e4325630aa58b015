#include "game/ai/framework/HumanBrain_Component.h"

#include "engine/core/Fields.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/records/HumanGameData.h"

namespace
{
const engine::Registration<HumanBrain_Component> HUMAN_BRAIN_COMPONENT_REGISTRATION("HumanBrain_Component");
} // namespace

void HumanBrain_Component::Describe(engine::TypeDescription& outType)
{
	BaseBrain_Component::Describe(outType);
	outType.Field("m_ChestTransform", &HumanBrain_Component::m_ChestTransform);
	outType.Field("m_HeadTransform", &HumanBrain_Component::m_HeadTransform);
}

HumanBrain* HumanBrain_Component::GetBrainSpecific() const
{
	return static_cast<HumanBrain*>(GetBrain());
}

void HumanBrain_Component::HandleCreated()
{
	BaseBrain_Component::HandleCreated();
	if (HumanGameData* data = GetComponentInParents<HumanGameData>())
	{
		data->SetHumanBrain(GetBrainSpecific());
	}
}

std::unique_ptr<BasicBrain> HumanBrain_Component::CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide)
{
	return std::make_unique<HumanBrain>(inType, inSide);
}

void HumanBrain_Component::SetupMemory(BasicBrain& outBrain)
{
	BaseBrain_Component::SetupMemory(outBrain);
	HumanMemory& memory = static_cast<HumanBrain&>(outBrain).HumanMemory();
	memory.ChestTransform = m_ChestTransform;
	memory.HeadTransform = m_HeadTransform;
}
