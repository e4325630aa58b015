#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <functional>
#include <limits>

namespace engine
{

// Lets processes run their frames side by side: nobody begins one before all others have ended the one before. A busy
// machine then changes how long it all takes, and nothing else. It lies in memory that they share.
class FrameBarrier
{
public:
	static constexpr std::size_t MAX_PARTS = 16;

	FrameBarrier();

	// Each process is named by a place of its own. It holds up the others from now on, until it leaves.
	void Enter(std::size_t inPart);
	void Leave(std::size_t inPart) { m_Ended[inPart] = AWAY; }

	// Waits for the others, unless somebody has no patience any more.
	void BeginFrame(
	    std::size_t inPart, const std::function<bool()>& inHasPatience = [] { return true; }) const;
	void EndFrame(std::size_t inPart);
	// From the next call of `Frame::RunUntilQuit` on, this process runs its frames as that part. They are as long as
	// Time::SERVER_FRAME.
	void KeepStep(std::size_t inPart);
	// For what happens between the frames: waits until all others have ended theirs, and gives their number.
	int WaitForOthers(std::size_t inPart) const;
	// The last frame that anybody has ended.
	int Latest() const { return m_Latest; }

private:
	static constexpr int AWAY = std::numeric_limits<int>::max();

	int SlowestBut(std::size_t inPart) const;

	std::array<std::atomic<int>, MAX_PARTS> m_Ended; // frames
	std::atomic<int> m_Latest = 0;
};

} // namespace engine
