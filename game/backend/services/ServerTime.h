#pragma once

#include <cstdint>
#include <string>

// The backend's clock, as it stood in an answer, and what has passed since. Setting this machine's clock changes
// nothing.
struct ServerTime
{
	std::int64_t Time = 0;       // milliseconds since 1970 when the answer came
	std::int64_t ClientTime = 0; // the reading of `LocalTimeMs` at that moment

	// Only good for differences: it can't be set, and goes on while the machine sleeps.
	static std::int64_t LocalTimeMs();

	std::int64_t GetTimeMs() const { return LocalTimeMs() + Time - ClientTime; }
	// The backend's days end at midnight in Greenwich, and their offers and rewards with them.
	bool IsNextDay() const;
	bool TimePassed(std::int64_t inTimeMs) const { return GetTimeMs() >= inTimeMs; }
	// What is left of a span that came with the answer; below 0 once it is over.
	std::int64_t Subtract(std::int64_t inSpanMs) const { return inSpanMs - (GetTimeMs() - Time); }

	// A moment as the number DDHHMMSS: day, hour, minute, second.
	int GetUtcTime() const { return GetIntDate(GetTimeMs()); }
	static int GetIntDate(std::int64_t inTimeMs);
	// The seconds since such a moment, which lies in the last weeks.
	std::int64_t SecondsSince(int inIntDate) const;

	static std::string AddZero(int inValue);
};
