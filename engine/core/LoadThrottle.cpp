/*
 * Grants loading turns by comparing the current frame with two others: that of the request, and
 * that of the last turn, which all throttles share.
 */
#include "engine/core/LoadThrottle.h"

#include "engine/core/Time.h"

namespace engine
{

LoadThrottle::LoadThrottle(LoadPriority inPriority) : m_Priority(inPriority), m_OrderFrame(Time::FrameCount())
{
}

bool LoadThrottle::IsDue() const
{
	static std::int64_t lastTurn = -1;
	const std::int64_t now = Time::FrameCount();
	if (now == m_OrderFrame || (now == lastTurn && m_Priority != LoadPriority::High))
	{
		return false;
	}
	lastTurn = now;
	return true;
}

} // namespace engine
