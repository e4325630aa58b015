/*
 * Keeps the frame clocks in one global record that changes only through Advance, SetScale and
 * Reset, so readings stay constant between those calls. The real-time clocks bypass it and ask the
 * system each time.
 */
#include "engine/core/Time.h"

#include <chrono>
#include <ctime>

namespace engine
{

namespace
{

struct Clocks
{
	double Now = 0.0;
	double Delta = 0.0;
	double UnscaledNow = 0.0;
	double UnscaledDelta = 0.0;
	double Scale = 1.0;
	std::int64_t Frames = 0;
};

Clocks g_Clocks;

double ReadClock(clockid_t inClock)
{
	timespec time{};
	clock_gettime(inClock, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

} // namespace

double Time::Now()
{
	return g_Clocks.Now;
}
float Time::Delta()
{
	return static_cast<float>(g_Clocks.Delta);
}
double Time::UnscaledNow()
{
	return g_Clocks.UnscaledNow;
}
float Time::UnscaledDelta()
{
	return static_cast<float>(g_Clocks.UnscaledDelta);
}
float Time::Scale()
{
	return static_cast<float>(g_Clocks.Scale);
}
void Time::SetScale(float inScale)
{
	g_Clocks.Scale = inScale;
}
std::int64_t Time::FrameCount()
{
	return g_Clocks.Frames;
}
double Time::Real()
{
	return ReadClock(CLOCK_MONOTONIC);
}
double Time::RealWithSleep()
{
	return ReadClock(CLOCK_BOOTTIME);
}

std::int64_t Time::WallClockMilliseconds()
{
	const auto now = std::chrono::system_clock::now().time_since_epoch();
	return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

void Time::Advance(double inUnscaledSeconds)
{
	g_Clocks.UnscaledDelta = inUnscaledSeconds;
	g_Clocks.UnscaledNow += inUnscaledSeconds;
	// The scale applies to this frame only, so a later change doesn't alter time already counted.
	// Example: 0.5 seconds at scale 0.5 add 0.25 to Now and 0.5 to UnscaledNow.
	g_Clocks.Delta = inUnscaledSeconds * g_Clocks.Scale;
	g_Clocks.Now += g_Clocks.Delta;
	++g_Clocks.Frames;
}

void Time::Reset()
{
	// The scale returns to 1, not 0.
	g_Clocks = {};
}

} // namespace engine
