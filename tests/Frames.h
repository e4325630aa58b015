#pragma once

#include "engine/core/Frame.h"

// Lets the game run for so long, in frames of a twentieth of a second.
inline void RunSeconds(double inSeconds)
{
	for (double gone = 0.0; gone < inSeconds - 1e-6; gone += 0.05)
	{
		engine::Frame::Run(0.05);
	}
}
