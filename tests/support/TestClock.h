#pragma once

#include "service/Clock.h"

// The backend's clock in tests. It starts at noon (UTC), so that no day, week or season ends during a test.
class TestClock
{
public:
	static void Start() { SetWrong(0); }
	// As if the host had set the clock, relative to where it started.
	static void SetWrong(service::Milliseconds inAhead) { service::Clock::SetWrong(UntilNoon() + inAhead); }

private:
	static service::Milliseconds UntilNoon()
	{
		static const service::Milliseconds start = service::Clock::Now();
		return start / service::DAY * service::DAY + 12 * service::HOUR - start;
	}
};
