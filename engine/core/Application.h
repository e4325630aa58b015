#pragma once

#include "engine/core/Event.h"

namespace engine
{

// The running program: ends it, and tells when the player leaves or returns to it.
class Application
{
public:
	static void Quit(int inStatus = 0);
	static bool IsQuitting();
	static int Status();
	// For tests and restarts.
	static void Reset();

	// Raised with true when the program goes to the background, with false when it returns.
	static Event<bool> OnPaused;
	static Event<bool> OnFocused;
};

} // namespace engine
