#pragma once

#include <cstdint>
#include <string>

// The backend's clock: its time in a response, plus the time elapsed since. Changes of this machine's clock have no
// effect.
struct ServerTime
{
	std::int64_t Time = 0;       // milliseconds since 1970, from the response
	std::int64_t ClientTime = 0; // `LocalTimeMs` at that moment

	// Monotonic clock, only good for differences. It can't be set, and also runs while the machine sleeps.
	static std::int64_t LocalTimeMs();

	std::int64_t GetTimeMs() const { return LocalTimeMs() + Time - ClientTime; }
	// The backend's days end at midnight UTC, and its offers and rewards with them.
	bool IsNextDay() const;

	// A time as the number DDHHMMSS: day, hour, minute, second, in UTC.
	static int GetIntDate(std::int64_t inTimeMs);
	// The seconds since such a time, which must be less than a month ago.
	std::int64_t SecondsSince(int inIntDate) const;

	static std::string AddZero(int inValue);

	// --- Not called yet ---
	bool TimePassed(std::int64_t inTimeMs) const { return GetTimeMs() >= inTimeMs; }
	// What is left of a period that was part of the response; negative once it is over.
	std::int64_t Subtract(std::int64_t inSpanMs) const { return inSpanMs - (GetTimeMs() - Time); }
	int GetUtcTime() const { return GetIntDate(GetTimeMs()); }
};
