#pragma once

// Lockstep clock: all child processes share one game time, in which the backend's responses take no time. So the
// machine's load changes how long a run takes, but not its result. Only heist-dev begins it, but ChildProcess, which
// both programs use, passes it on.
class LockstepClock
{
public:
	static constexpr int NO_PLACE = -1;

	// Call it before the first child process is started.
	static void Begin();
	// The shared game time in seconds. Real time if there is no lockstep.
	static double Seconds();
	// Reserves a slot for a child process. Returns NO_PLACE if there is no lockstep. Give it back when the process has
	// ended.
	static int TakePlace();
	static void GiveBack(int inPlace);
	// Passes the slot to the new program. Call it between fork and exec.
	static void Hand(int inPlace);

	// Joins the parent's lockstep. Call it in a child process. Returns false if there is none.
	static bool Follow();
	// Leaves the frame barrier. For a child process that runs no frames.
	static void LeaveBarrier();
};
