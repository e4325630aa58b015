#pragma once

#include "game/core/scene/ComponentSingleton.h"

// Shows hints while the player waits.
class HintSystemManager : public Singletons::ComponentSingleton<HintSystemManager>
{
public:
	virtual void StartShowingHints() = 0;
	virtual void StopShowingHints() = 0;
};
