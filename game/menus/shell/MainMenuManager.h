#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <string_view>

// The main menu. There is none during a match.
class MainMenuManager : public Singletons::ComponentSingleton<MainMenuManager>
{
public:
	// "None" for no screen at all.
	virtual void StarScreen(std::string_view inName) = 0;

	// Starts the program again with its first scene; once, however often it is asked.
	static void RestarApp();
	// For the first scene: the program has started.
	static void HandleAppStarted() { s_AlreadyLoading = false; }

private:
	static inline bool s_AlreadyLoading = false;
};
