#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

class BasicBrain;

// Knows whether a fight is going on. A scene may be without one.
class BattleManager : public Singletons::ComponentSingleton<BattleManager>
{
public:
	engine::Event<> OnBattleEnd;
	engine::Event<int, BasicBrain&, BasicBrain*> OnDeath; // how many fight, who died, who did it

	// False for those who don't count, or are in battle already.
	virtual bool RegisterToBattle(BasicBrain& inBrain) = 0;
	virtual void NotifyDeath(BasicBrain& inBrain, BasicBrain* inKilledByBrain) = 0;
};
