#pragma once

#include "engine/core/Component.h"

// The screens on which the player puts his builds together; beside the MainMenuManager.
// STAND-IN: only what the menu's back key asks for.
class NewLoadoutsManager : public engine::Component
{
public:
	virtual void CloseBuildManager() = 0;
};
