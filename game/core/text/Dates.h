#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Points in time as the backend's texts have them. Milliseconds count from the beginning of 1970, by UTC.
namespace Dates
{

struct Calendar
{
	int Year = 1970;
	int Month = 1; // 1 to 12, as days are
	int Day = 1;
	int Hour = 0;
	int Minute = 0;
	int Second = 0;
	int Millisecond = 0;

	bool operator==(const Calendar&) const = default;
};

Calendar ToCalendar(std::int64_t inMilliseconds);
std::int64_t FromCalendar(const Calendar& inCalendar);
// At this machine, by its clock and in its zone.
Calendar LocalNow();

// "2026-01-31T12:00:00.000Z"; the fraction may be short or missing. None for anything else.
std::optional<std::int64_t> Parse(std::string_view inText);
std::string Write(std::int64_t inMilliseconds);
// "January 31, 2026", whatever the player's language.
std::string LongDate(std::int64_t inMilliseconds);
// "2026-01-31", in this machine's zone.
std::string PlainDate(std::int64_t inMilliseconds);
// As this machine is set to write dates, in whatever letters; the plain one when it is set to nothing.
std::string ShortDate(std::int64_t inMilliseconds);

} // namespace Dates
