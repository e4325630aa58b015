#pragma once

namespace engine
{

// The main loop (game loop). A frame runs all phases in a fixed order. The order is defined in Frame.cpp.
class Frame
{
public:
	// Runs one frame that lasts that many unscaled seconds; on a server always Time::SERVER_FRAME.
	static void Run(double inUnscaledSeconds);

	// Fixed time step or variable time step. Variable is for clients that render: a late frame then covers more time,
	// so that the game keeps its speed.
	enum class TimeStep
	{
		Fixed,
		Variable
	};
	// The main loop: runs frames at the given rate until `Application::Quit` is called, sleeping between them. A speed
	// of 10 only shortens the sleep.
	static void RunUntilQuit(double inFramesPerSecond, double inSpeed, TimeStep inTimeStep = TimeStep::Fixed);
	// Changes the frame rate limit, from the next frame on. With vertical sync, the display's closest rate counts.
	static void SetRate(double inFramesPerSecond);
	// Returns the seconds from one frame to the next, unless the machine is too slow.
	static double Interval();
	// Turns rendering on or off.
	static void SetRenderingEnabled(bool inIsDrawn);
	// Set it while the window is minimized. Then a frame is rendered only now and then, to keep the first one after the
	// return fast.
	static void SetHidden(bool inIsHidden);
};

} // namespace engine
