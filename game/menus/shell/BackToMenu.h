#pragma once

#include "engine/core/Task.h"

#include <string>

// The way from the scenes in which safes are opened back to the menu below them.
class BackToMenu
{
public:
	static inline std::string m_SafeLevel; // one more scene that goes; empty for none

	static engine::Task GoBackToMainMenu();
};
