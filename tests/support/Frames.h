#pragma once

#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <cmath>

// Runs the game in this process alone, with the fixed time step of a server. For several processes, see Processes.h.

inline void RunFrame()
{
	engine::Frame::Run(engine::Time::SERVER_FRAME);
}

inline void RunSeconds(double inSeconds)
{
	const long frames = std::lround(inSeconds / engine::Time::SERVER_FRAME);
	for (long i = 0; i < frames; ++i)
	{
		RunFrame();
	}
}
