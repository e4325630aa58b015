#pragma once

#include "game/core/ComponentSingleton.h"
#include "game/match/objects/TargetObjectClient.h"

// Leads to everything that a match consists of.
class GameManager final : public Singletons::ComponentSingleton<GameManager>
{
public:
	// What the player at this machine is using.
	TargetObjectClient& TargetObject() { return m_TargetObject; }

private:
	TargetObjectClient m_TargetObject;
};
