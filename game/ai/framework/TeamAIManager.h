#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/match/TeamAIDefs.h"

#include <vector>

class BasicBrain;

// The register of all active brains, by their side.
class TeamAIManager
{
public:
	// Adds the side's brains to the list.
	virtual void GetBrains(TeamAIDefs::Side inSide, std::vector<BasicBrain*>& outResult) const = 0;

protected:
	~TeamAIManager() = default;
};

// Has the register. A scene may be without one.
class TeamAIManager_Component : public Singletons::ComponentSingletonBase<TeamAIManager>
{
};
