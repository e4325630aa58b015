#include "tests/support/CommonPace.h"

#include <algorithm>
#include <chrono>
#include <thread>

CommonPace::CommonPace()
{
	for (std::atomic<int>& ended : m_Ended)
	{
		ended = AWAY;
	}
}

int CommonPace::SlowestBut(std::size_t inPart) const
{
	int slowest = AWAY;
	for (std::size_t i = 0; i < MAX_PARTS; ++i)
	{
		slowest = i != inPart ? std::min<int>(slowest, m_Ended[i]) : slowest;
	}
	return slowest;
}

void CommonPace::Enter(std::size_t inPart)
{
	if (m_Ended[inPart] == AWAY)
	{
		const int slowest = SlowestBut(inPart);
		m_Ended[inPart] = slowest != AWAY ? slowest : m_Latest.load();
	}
}

void CommonPace::WaitFor(std::size_t inPart, int inAhead) const
{
	while (SlowestBut(inPart) < m_Ended[inPart] + inAhead)
	{
		std::this_thread::sleep_for(std::chrono::microseconds(20));
	}
}

void CommonPace::EndFrame(std::size_t inPart)
{
	m_Latest = ++m_Ended[inPart];
}

int CommonPace::WaitForOthers(std::size_t inPart) const
{
	// While nobody else is there, no time passes.
	while (SlowestBut(inPart) == AWAY)
	{
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	}
	WaitFor(inPart, 1);
	return m_Ended[inPart] + 1;
}
