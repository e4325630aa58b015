#pragma once

#include "game/ai/framework/BasicBrain.h"
#include "game/ai/framework/HumanMemory.h"

// The brain of a human, player or not.
class HumanBrain final : public BasicBrain
{
public:
	HumanBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide);

	::HumanMemory& HumanMemory() const { return m_HumanMemory; }
	bool IsAlive() const override;

private:
	::HumanMemory& m_HumanMemory;
};
