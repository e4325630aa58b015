#pragma once

// What a client refers to when it names a server frame.
enum class FrameSource
{
	Command, // the player's own position
	Shot     // what the shooter saw
};

// Limits lag compensation: returns the oldest server frame that an honest client with this ping (in seconds) can still
// name when its message arrives. Older ones are clamped to it.
int OldestRewindFrame(FrameSource inSource, double inPing);
