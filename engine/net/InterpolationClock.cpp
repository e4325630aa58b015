#include "engine/net/InterpolationClock.h"

#include <algorithm>

namespace engine
{

void InterpolationClock::HandleArrival(int inServerFrame)
{
	constexpr double WEIGHT = 0.05;
	const double ahead = inServerFrame - m_Now;
	if (!m_IsRunning)
	{
		// If several packets arrive in one frame, the newest is the most accurate.
		m_HasReceived = true;
		m_Ahead = ahead;
		m_Drawn = std::max(inServerFrame - DELAY, m_Drawn);
	}
	m_Ahead += (ahead - m_Ahead) * WEIGHT;
}

void InterpolationClock::Advance(double inFrames)
{
	m_Now += inFrames;
	m_IsRunning = m_HasReceived;
	if (!m_IsRunning)
	{
		return;
	}
	// Small corrections are not noticeable. After a long gap in the packets it jumps.
	constexpr double MAX_LEAN = 0.1;
	constexpr double JUMP = 15.0;
	const double wanted = m_Now + m_Ahead - DELAY;
	const double missing = wanted - (m_Drawn + inFrames);
	if (missing > JUMP)
	{
		m_Drawn = wanted;
	}
	else if (missing > -JUMP)
	{
		m_Drawn += inFrames * (1.0 + std::clamp(missing * 0.1, -MAX_LEAN, MAX_LEAN));
	}
}

} // namespace engine
