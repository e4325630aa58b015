#pragma once

#include "game/ai/framework/HumanMemory.h"
#include "game/characters/records/BasicBrain.h"

// What the bots of a squad know together.
struct TeamMemory
{
	double m_GrenadeThrowAvailableTimeStamp = 0.0;
	bool m_AllTargetsLost = false;
	double m_LastShotTimeStamp = 0.0;
};

// The brain of a human, player or not.
class HumanBrain final : public BasicBrain
{
public:
	HumanBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide);

	::HumanMemory& HumanMemory() const { return m_HumanMemory; }
	bool IsAlive() const override;

	// None until it belongs to a squad.
	std::shared_ptr<::TeamMemory> TeamMemory;

private:
	::HumanMemory& m_HumanMemory;
};
