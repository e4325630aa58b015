#pragma once

namespace engine
{

// Decides whether the GPU has time for ambient occlusion. Call HandleFrame() once per frame.
class OcclusionBudget
{
public:
	// inGpuSeconds is 0 if the driver can't measure it, inFrameSeconds the time from one frame to the next.
	void HandleFrame(double inGpuSeconds, double inFrameSeconds);
	// Call it if frames become faster or slower to render, such as after a change of their resolution.
	void Reset() { *this = OcclusionBudget(); }

	bool HasTime() const { return m_State == State::InTime; }

private:
	enum class State
	{
		Unknown,
		InTime,
		TooSlow // for good, so that shadows don't come and go
	};

	State m_State = State::Unknown;
	double m_GpuSeconds = 0.0; // of the frames since the last decision
	double m_Seconds = 0.0;
	double m_FrameSeconds = 0.0;
};

} // namespace engine
