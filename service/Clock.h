#pragma once

#include <cstdint>
#include <string>

namespace service
{

using Milliseconds = std::int64_t;

constexpr Milliseconds SECOND = 1000;
constexpr Milliseconds MINUTE = 60 * SECOND;
constexpr Milliseconds HOUR = 60 * MINUTE;
constexpr Milliseconds DAY = 24 * HOUR;
constexpr Milliseconds WEEK = 7 * DAY;

// Milliseconds since 1970 by the system clock. Tests can set it ahead.
class Clock
{
public:
	static Milliseconds Now();
	static void SetAhead(Milliseconds inAhead) { s_Ahead = inAhead; }
	// Simulates a wrong system clock, which the steady one does not follow.
	static void SetWrong(Milliseconds inAhead) { s_Wrong = inAhead; }

	// Monotonic clock, for times that matter only while the process lives.
	static Milliseconds Steady();

private:
	static inline Milliseconds s_Ahead = 0;
	static inline Milliseconds s_Wrong = 0;
};

// Returns the ISO 8601 format: "2026-01-31T12:00:00.000Z".
std::string DateText(Milliseconds inTime);
// Parses a date like "2026-01-31". Returns -1 if it is invalid.
Milliseconds TimeOfDay(const std::string& inDay);

} // namespace service
