#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <string>

// The use button on the screen. Things in reach tell it what there is to do. A screen may be without one.
// STAND-IN: there is no such button yet.
class UseButtonUpdater : public Singletons::ComponentSingleton<UseButtonUpdater>
{
public:
	enum class UseButtonState : int
	{
		Disabled = 0,
		EnabledRed = 1,
		EnabledGreen = 2,
		Hidden = 3
	};

	static void SetTargetButtonState(UseButtonState inState, float inCurrent, float inMax, const std::string& inText)
	{
		if (UseButtonUpdater* button = Instance())
		{
			button->HandleButtonState(inState, inCurrent, inMax, inText);
		}
	}
	// Seconds held, and needed.
	static void SetUseTimers(float inCurrent, float inMax, const std::string& inText)
	{
		if (UseButtonUpdater* button = Instance())
		{
			button->HandleUseTimers(inCurrent, inMax, inText);
		}
	}

protected:
	virtual void HandleButtonState(UseButtonState inState, float inCurrent, float inMax, const std::string& inText) = 0;
	virtual void HandleUseTimers(float inCurrent, float inMax, const std::string& inText) = 0;
};
