#pragma once

#include "engine/core/Component.h"

// The screen that tells all of one item; beside the MainMenuManager.
// STAND-IN: only what the menu's back key asks for.
class UiItemInfo : public engine::Component
{
public:
	virtual void CloseItemInfo() = 0;
};
