#pragma once

#include "game/core/scene/ComponentSingleton.h"

// Shows hints while the player waits.
// STAND-IN: the hints come with the match's display.
class HintSystemManager : public Singletons::ComponentSingleton<HintSystemManager>
{
public:
	virtual void StartShowingHints() = 0;
	virtual void StopShowingHints() = 0;
};
