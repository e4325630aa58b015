#pragma once

// One game time for all processes that this one starts. Their frames run side by side, and the backend's answers take
// no time in them: a busy machine changes how long it all takes, and nothing else.
class LockstepClock
{
public:
	static constexpr int NO_PLACE = -1;

	// Before the first of them is started.
	static void Begin();
	// The game time of all. Without a pace that of the clock.
	static double Seconds();
	// A child's place, for as long as its process lives. None when no pace has begun.
	static int TakePlace();
	static void GiveBack(int inPlace);
	// In the new process, before it becomes another program.
	static void Hand(int inPlace);

	// In a child. False when its parent has begun none.
	static bool Follow();
	// For a follower that runs no frames: nobody waits for it any more.
	static void StepAside();
};
