#pragma once

#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <cmath>

// Lets the game run in this process alone, in frames as a server has them. For several processes see Processes.h.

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
