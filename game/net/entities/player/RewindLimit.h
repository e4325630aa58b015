#pragma once

// What a client tells the server with a frame of the server's clock.
enum class FrameSource
{
	Command, // where he is now
	Shot     // at what he saw
};

// The oldest frame that an honest client can name when its word arrives, by the ping of its line in seconds. Whatever
// is said to be older counts as if it were from then.
int OldestRewindFrame(FrameSource inSource, double inPing);
