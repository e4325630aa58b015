#pragma once

#include "game/core/ComponentSingleton.h"

// Tells every player what the match has earned him. A match may be without it.
class GameReward : public Singletons::ComponentSingleton<GameReward>
{
public:
	virtual void SendRewardsToClients() = 0;
};
