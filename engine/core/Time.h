#pragma once

#include <cstdint>

namespace engine
{

// The clocks. Everything is in seconds; points in time are doubles, so that a long-lived process keeps its
// precision.
class Time
{
public:
	static constexpr double PHYSICS_STEP = 1.0 / 60.0;
	static constexpr double SERVER_FRAME = 1.0 / 30.0;

	// Game time: scaled, the same within one frame, standing still at scale 0.
	static double Now();
	static float Delta();
	static double UnscaledNow();
	static float UnscaledDelta();
	static float Scale();
	static void SetScale(float inScale);

	// Frames since the start.
	static std::int64_t FrameCount();

	// A monotonic clock that goes on whatever the frames do.
	static double Real();
	// The same, counting also the time that the machine slept.
	static double RealWithSleep();
	// Milliseconds since 1970.
	static std::int64_t WallClockMilliseconds();

	// For the frame alone: opens the next frame, which takes so many unscaled seconds.
	static void Advance(double inUnscaledSeconds);
	// For tests: back to the first moment.
	static void Reset();
};

} // namespace engine
