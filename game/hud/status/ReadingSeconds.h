#pragma once

#include "engine/core/ClockOverrides.h"
#include "engine/core/Task.h"

// How long something stands on the screen to be read. Game time falls behind on a machine that draws too slowly, and a
// notice of six seconds would stand for half a minute; a game that runs faster than the clock is ahead of it.
class ReadingSeconds final : public engine::TaskAwaiter
{
public:
	explicit ReadingSeconds(double inSeconds)
	    : TaskAwaiter(Phase::Frame), m_OfGame(inSeconds), m_OfClock(inSeconds / engine::ClockOverrides::PlaybackSpeed())
	{
	}
	bool IsDue() override { return m_OfGame.IsDue() || m_OfClock.IsDue(); }

private:
	engine::Seconds m_OfGame;
	engine::RealSeconds m_OfClock;
};
