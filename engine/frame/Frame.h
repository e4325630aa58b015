#pragma once

#include "engine/core/Event.h"

namespace engine
{

// What one frame runs, in order. The list itself stands in Frame.cpp.
class Frame
{
public:
	// One frame of so many unscaled seconds; a server's is always Time::SERVER_FRAME.
	static void Run(double inUnscaledSeconds);
	// Whether the callbacks and tasks of a physics step are running: then Time::PHYSICS_STEP passes, not a frame.
	static bool IsInPhysicsStep();

	// Whether a frame that comes late is longer. It is where pictures are drawn, or a slow one would slow down the
	// game; everywhere else all frames are alike.
	enum class TimeStep
	{
		Fixed,
		Variable
	};
	// Runs frames at the given rate until somebody calls `Application::Quit`, sleeping between them. A speed of 10
	// only shortens the sleep.
	static void RunUntilQuit(double inFramesPerSecond, double inSpeed, TimeStep inTimeStep = TimeStep::Fixed);
	// From the next frame on.
	static void SetRate(double inFramesPerSecond);
	// Where nobody looks, pictures cost nothing until somebody wants one.
	static void SetRenderingEnabled(bool inIsDrawn);
	// Whether the window is minimised. It may come back at any moment, and then its first picture must not take long.
	static void SetHidden(bool inIsHidden);
};

class Application
{
public:
	static void Quit(int inStatus = 0);
	static bool IsQuitting();
	static int Status();
	// For tests and for starting over.
	static void Reset();

	// The program goes to the background (true) or comes back.
	static Event<bool> OnPaused;
	static Event<bool> OnFocused;
};

} // namespace engine
