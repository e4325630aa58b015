#pragma once

#include "engine/window/GlObject.h"

namespace engine
{

// Measures how long the GPU works on a frame. The result arrives some frames later.
class GpuTimer
{
public:
	void Begin();
	void End();

	// Returns 0 if the driver can't measure it.
	double Milliseconds() const { return m_Milliseconds; }

private:
	enum class State
	{
		Ready,
		Measuring,
		Waiting // for the result
	};

	GlQuery m_Query;
	State m_State = State::Ready;
	double m_Milliseconds = 0.0;
};

} // namespace engine
