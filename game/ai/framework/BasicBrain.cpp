#include "game/ai/framework/BasicBrain.h"

BasicBrain::BasicBrain(GameDefs::EnemyType inType, std::unique_ptr<BaseMemory> inMemory)
    : Type(inType), m_Memory(std::move(inMemory))
{
}

void BasicBrain::SetLevel(int inLevel)
{
	m_Level = inLevel;
	OnLevelChanged(*this, inLevel);
}
