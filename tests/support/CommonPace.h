#pragma once

#include <array>
#include <atomic>
#include <limits>

// Lets the processes of a test run their frames side by side: nobody begins one before all others have ended the one
// before. A busy machine then changes how long the test takes, and nothing else. It lies in memory that they share.
class CommonPace
{
public:
	static constexpr std::size_t MAX_PARTS = 16;

	CommonPace();

	// Each process names itself by its place in the test. It holds up the others from now on, until it leaves.
	void Enter(std::size_t inPart);
	void Leave(std::size_t inPart) { m_Ended[inPart] = AWAY; }

	void BeginFrame(std::size_t inPart) const { WaitFor(inPart, 0); }
	void EndFrame(std::size_t inPart);
	// For what happens between the frames: waits until all others have ended theirs, and gives their number.
	int WaitForOthers(std::size_t inPart) const;

private:
	static constexpr int AWAY = std::numeric_limits<int>::max();

	int SlowestBut(std::size_t inPart) const;
	void WaitFor(std::size_t inPart, int inAhead) const;

	std::array<std::atomic<int>, MAX_PARTS> m_Ended; // frames
	std::atomic<int> m_Latest = 0;
};
