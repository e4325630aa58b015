#pragma once

#include "engine/core/ClockOverrides.h"
#include "engine/core/Task.h"

// Waits in game time or real time, whichever ends first. For texts: game time lags behind at low frame rates, and runs
// ahead in fast-forward.
class ReadingSeconds final : public engine::TaskAwaiter
{
public:
	explicit ReadingSeconds(double inSeconds)
	    : TaskAwaiter(Phase::Frame), m_GameSeconds(inSeconds),
	      m_RealSeconds(inSeconds / engine::ClockOverrides::PlaybackSpeed())
	{
	}
	bool IsDue() override { return m_GameSeconds.IsDue() || m_RealSeconds.IsDue(); }

private:
	engine::Seconds m_GameSeconds;
	engine::RealSeconds m_RealSeconds;
};
