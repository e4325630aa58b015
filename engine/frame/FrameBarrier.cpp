#include "engine/frame/FrameBarrier.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace engine
{

FrameBarrier::FrameBarrier()
{
	for (std::atomic<int>& ended : m_Ended)
	{
		ended = AWAY;
	}
}

int FrameBarrier::SlowestBut(std::size_t inPart) const
{
	int slowest = AWAY;
	for (std::size_t i = 0; i < MAX_PARTS; ++i)
	{
		slowest = i != inPart ? std::min<int>(slowest, m_Ended[i]) : slowest;
	}
	return slowest;
}

void FrameBarrier::Enter(std::size_t inPart)
{
	if (m_Ended[inPart] == AWAY)
	{
		const int slowest = SlowestBut(inPart);
		m_Ended[inPart] = slowest != AWAY ? slowest : m_Latest.load();
	}
}

void FrameBarrier::BeginFrame(std::size_t inPart, const std::function<bool()>& inHasPatience) const
{
	// After a while it polls less often, because the slow process needs the CPU more.
	constexpr int QUICK_LOOKS = 100;
	for (int look = 0; SlowestBut(inPart) < m_Ended[inPart] && inHasPatience(); ++look)
	{
		std::this_thread::sleep_for(std::chrono::microseconds(look < QUICK_LOOKS ? 20 : 200));
	}
}

void FrameBarrier::EndFrame(std::size_t inPart)
{
	m_Latest = ++m_Ended[inPart];
}

int FrameBarrier::WaitForOthers(std::size_t inPart) const
{
	// Frames don't advance while there is no other process.
	while (SlowestBut(inPart) == AWAY)
	{
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	}
	while (SlowestBut(inPart) <= m_Ended[inPart])
	{
		std::this_thread::sleep_for(std::chrono::microseconds(20));
	}
	return m_Ended[inPart] + 1;
}

} // namespace engine
