#pragma once

#include "engine/core/Component.h"

// The screen of one safe; beside the MainMenuManager.
// STAND-IN: only what a tap beside it asks for.
class OpenSafeSlotManager : public engine::Component
{
public:
	virtual void ForceClose() = 0;
};
