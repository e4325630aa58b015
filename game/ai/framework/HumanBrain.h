#pragma once

#include "game/ai/framework/HumanMemory.h"
#include "game/characters/records/BasicBrain.h"

// Knowledge shared by the bots of a squad.
struct TeamMemory
{
	double m_GrenadeThrowAvailableTimeStamp = 0.0;
	bool m_AllTargetsLost = false;
	double m_LastShotTimeStamp = 0.0;
};

// Brain of a human, bot or player.
class HumanBrain final : public BasicBrain
{
public:
	HumanBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide);

	::HumanMemory& HumanMemory() const { return m_HumanMemory; }
	bool IsAlive() const override;

	// Null until the brain belongs to a squad.
	std::shared_ptr<::TeamMemory> TeamMemory;

private:
	::HumanMemory& m_HumanMemory;
};
