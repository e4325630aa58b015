#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <functional>
#include <limits>

namespace engine
{

// Frame barrier in shared memory: processes run their frames in lockstep, so that a busy machine changes how long a run
// takes, but not its result.
class FrameBarrier
{
public:
	static constexpr std::size_t MAX_PARTS = 16;

	FrameBarrier();

	// Each process has its own index. From now on the others wait for it, until it leaves.
	void Enter(std::size_t inPart);
	void Leave(std::size_t inPart) { m_Ended[inPart] = AWAY; }

	// Waits until all others have ended the previous frame, or inHasPatience returns false.
	void BeginFrame(
	    std::size_t inPart, const std::function<bool()>& inHasPatience = [] { return true; }) const;
	void EndFrame(std::size_t inPart);
	// From the next `Frame::RunUntilQuit` on, this process runs its frames in lockstep, with that index. Each lasts
	// Time::SERVER_FRAME.
	void KeepStep(std::size_t inPart);
	// For work between frames: waits until all others have ended the next frame, and returns its number.
	int WaitForOthers(std::size_t inPart) const;
	// The last frame that any process has ended.
	int Latest() const { return m_Latest; }

private:
	static constexpr int AWAY = std::numeric_limits<int>::max();

	int SlowestBut(std::size_t inPart) const;

	std::array<std::atomic<int>, MAX_PARTS> m_Ended; // last frame ended by each process
	std::atomic<int> m_Latest = 0;
};

} // namespace engine
