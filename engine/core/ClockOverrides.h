#pragma once

namespace engine
{

// For a process whose game runs faster or slower than the clock. Few know of it, so it stands apart from what all
// include.
class ClockOverrides
{
public:
	// What stands in front of the log's lines, in place of the game time.
	static void SetLogClock(double (*inSeconds)());
	// From now on `RealSeconds` are seconds of frames: the player is as fast as the game.
	static void UseFrameTimeForRealSeconds();
	// How much slower than the clock the game runs on purpose: whoever watches it reads its notices as slowly.
	static void SetPlaybackSpeed(double inSpeed);
	static double PlaybackSpeed();
	// From now on an answer from the web takes as long as it takes, and no game time: the frame waits for it.
	static void BlockFramesOnRequests();
};

} // namespace engine
