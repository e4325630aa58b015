#pragma once

#include "game/core/scene/ComponentSingleton.h"

// STAND-IN: the screen on which the player chooses an item for his build.
class LoadoutItemSelection : public Singletons::ComponentSingleton<LoadoutItemSelection>
{
public:
	virtual void CloseConfig() = 0;
};
