#pragma once

#include "engine/core/Task.h"

#include <string>

// Returns from the safe opening scenes to the menu.
class BackToMenu
{
public:
	static inline std::string m_SafeLevel; // additional scene to unload; may be empty

	static engine::Task GoBackToMainMenu();
};
