#pragma once

#include "game/core/scene/ComponentSingleton.h"

class BasicBrain;

// Knows whether a fight is going on. A scene may be without one.
class BattleManager : public Singletons::ComponentSingleton<BattleManager>
{
public:
	// False for those who don't count, or are in battle already.
	virtual bool RegisterToBattle(BasicBrain& inBrain) = 0;
	virtual void NotifyDeath(BasicBrain& inBrain, BasicBrain* inKilledByBrain) = 0;
};
