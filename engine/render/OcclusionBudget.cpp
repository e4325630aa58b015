#include "engine/render/OcclusionBudget.h"

namespace engine
{

void OcclusionBudget::HandleFrame(double inGpuSeconds, double inFrameSeconds)
{
	// Long enough that a single slow frame, such as one that loads textures, doesn't matter.
	constexpr double SECONDS_TO_DECIDE = 2.0;
	// Fractions of the time between two frames. Ambient occlusion takes up to a quarter of it on slow GPUs.
	constexpr double MAX_LOAD_TO_BEGIN = 0.6;
	constexpr double MAX_LOAD = 0.9;
	// At another frame rate, the GPU has more or less time for each frame.
	if (inFrameSeconds != m_FrameSeconds)
	{
		Reset();
		m_FrameSeconds = inFrameSeconds;
	}
	if (inGpuSeconds <= 0.0)
	{
		return;
	}
	m_GpuSeconds += inGpuSeconds;
	m_Seconds += inFrameSeconds;
	if (m_Seconds < SECONDS_TO_DECIDE)
	{
		return;
	}
	const double load = m_GpuSeconds / m_Seconds;
	if (m_State == State::Unknown && load <= MAX_LOAD_TO_BEGIN)
	{
		m_State = State::InTime;
	}
	else if (m_State == State::InTime && load > MAX_LOAD)
	{
		m_State = State::TooSlow;
	}
	m_GpuSeconds = 0.0;
	m_Seconds = 0.0;
}

} // namespace engine
