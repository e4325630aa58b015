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

// Since 1970, by the machine's clock; tests may run ahead of it.
class Clock
{
public:
	static Milliseconds Now();
	static void SetAhead(Milliseconds inAhead) { s_Ahead = inAhead; }
	// As if somebody had set the machine's clock, which the steady one does not follow.
	static void SetWrong(Milliseconds inAhead) { s_Wrong = inAhead; }

	// For what only lasts while the process lives: nobody can set this one back.
	static Milliseconds Steady();

private:
	static inline Milliseconds s_Ahead = 0;
	static inline Milliseconds s_Wrong = 0;
};

// "2026-01-31T12:00:00.000Z".
std::string DateText(Milliseconds inTime);
// Of a day as "2026-01-31"; -1 when it is none.
Milliseconds TimeOfDay(const std::string& inDay);

} // namespace service
