#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <string>
#include <string_view>

// The main menu. There is none during a match.
class MainMenuManager : public Singletons::ComponentSingleton<MainMenuManager>
{
public:
	// "None" for no screen at all.
	virtual void StarScreen(std::string_view inName) = 0;

	// Starts the program again with its first scene; once, however often it is asked, until that has come so far that
	// another restart would help.
	static void RestarApp();
	static void ClearAlreadyLoading() { _alreadyLoading = false; }
	static bool IsRestarting() { return _alreadyLoading; }

	// From the menu into a match of the kind that was chosen. New players get easy ones first.
	static engine::Task StartNewMatchTask();
	static engine::Task StartNewMatchInternal(std::string inOverrideGameMode);

private:
	static inline bool _alreadyLoading = false;
};
