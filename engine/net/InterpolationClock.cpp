#include "engine/net/InterpolationClock.h"

#include <algorithm>
#include <utility>

namespace engine
{

void InterpolationClock::HandleArrival(int inServerFrame)
{
	constexpr double WEIGHT = 0.05;
	const double ahead = inServerFrame - m_Now;
	if (m_IsRunning)
	{
		AdaptDelay();
	}
	else
	{
		// If several packets arrive in one frame, the newest is the most accurate.
		m_HasReceived = true;
		m_Ahead = ahead;
		m_Drawn = std::max(inServerFrame - m_Delay, m_Drawn);
	}
	m_Newest = inServerFrame;
	m_Ahead += (ahead - m_Ahead) * WEIGHT;
}

// With a shorter delay than this, the last picture before the packet would have had no next frame to interpolate to.
// Longer gaps are too rare to be worth such a delay.
void InterpolationClock::AdaptDelay()
{
	constexpr double MARGIN = 0.5;
	const double needed = m_DrawnAt + m_Ahead - m_Newest + MARGIN;
	if (needed <= MAX_DELAY)
	{
		m_Delay = std::max(m_Delay, needed);
	}
}

double InterpolationClock::Draw()
{
	const double passed = m_Now - std::exchange(m_DrawnAt, m_Now);
	if (!std::exchange(m_IsRunning, m_HasReceived))
	{
		return m_Drawn;
	}
	constexpr double RECOVERY = 0.02;
	m_Delay = std::max(m_Delay - RECOVERY * passed, MIN_DELAY);
	// Small corrections are not noticeable. After a long gap in the packets it jumps.
	constexpr double MAX_LEAN = 0.1;
	const double wanted = m_Now + m_Ahead - m_Delay;
	const double missing = wanted - (m_Drawn + passed);
	if (missing > MAX_DELAY - MIN_DELAY)
	{
		m_Drawn = wanted;
		return m_Drawn;
	}
	// Stops at the newest frame. Otherwise the characters would jump when the next packet arrives, and shots would be
	// tested against frames that the player has not seen.
	const double next = m_Drawn + passed * (1.0 + std::clamp(missing * 0.1, -MAX_LEAN, MAX_LEAN));
	m_Drawn = std::max(m_Drawn, std::min(next, static_cast<double>(m_Newest)));
	return m_Drawn;
}

} // namespace engine
