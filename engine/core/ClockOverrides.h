#pragma once

namespace engine
{

// Time scale hooks, for processes whose game runs faster or slower than real time. Separate from Time.h, because few
// files need them.
class ClockOverrides
{
public:
	// Replaces the game time at the start of each log line.
	static void SetLogClock(double (*inSeconds)());
	// From now on, `RealSeconds` counts frame time, so that scripted players keep pace with the game.
	static void UseFrameTimeForRealSeconds();
	// Below 1 if the game runs in slow motion on purpose. Countdowns in real time are slowed down by it.
	static void SetPlaybackSpeed(double inSpeed);
	static double PlaybackSpeed();
	// Replaces the clock by which the main loop paces its frames, and its sleep. For tests with simulated displays.
	static void SetLoopClock(double (*inSeconds)(), void (*inSleep)(double));
	// From now on, frames block until web requests are answered, so that these take no game time.
	static void BlockFramesOnRequests();
};

} // namespace engine
