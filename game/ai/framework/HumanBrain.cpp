#include "game/ai/framework/HumanBrain.h"

#include "game/characters/health/ObjectStatus.h"

HumanBrain::HumanBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide)
    : BasicBrain(inType, std::make_unique<::HumanMemory>(inSide)), m_HumanMemory(static_cast<::HumanMemory&>(Memory()))
{
}

bool HumanBrain::IsAlive() const
{
	const ObjectStatus* status = m_HumanMemory.ObjectStatus.Get();
	return status != nullptr && !status->IsDeath();
}
