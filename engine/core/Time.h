#pragma once

#include <cstdint>

namespace engine
{

// The clocks. In seconds, unless the name says otherwise. Points in time are doubles, so that a long-running process
// keeps its precision.
class Time
{
public:
	static constexpr double PHYSICS_STEP = 1.0 / 60.0;
	static constexpr double SERVER_FRAME = 1.0 / 30.0; // tick rate of servers: 30 Hz

	// Game time: scaled, constant within a frame, stopped at scale 0.
	static double Now();
	static float Delta(); // delta time
	static double UnscaledNow();
	static float UnscaledDelta();
	static float Scale();
	static void SetScale(float inScale);

	// Frames since the start.
	static std::int64_t FrameCount();

	// Monotonic clock, independent of frames and scale.
	static double Real();
	// Monotonic clock that also counts the time for which the machine was suspended.
	static double RealWithSleep();
	// Unix time.
	static std::int64_t WallClockMilliseconds();

	// Begins the next frame, which lasts that many unscaled seconds. Called by Frame.
	static void Advance(double inUnscaledSeconds);
	// For tests: sets all clocks back to 0.
	static void Reset();
};

} // namespace engine
