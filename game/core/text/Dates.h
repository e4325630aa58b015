#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Dates and times as the backend writes them. Timestamps are milliseconds since 1970, UTC.
namespace Dates
{

struct Calendar
{
	int Year = 1970;
	int Month = 1; // 1 to 12; days also start at 1
	int Day = 1;
	int Hour = 0;
	int Minute = 0;
	int Second = 0;
	int Millisecond = 0;

	bool operator==(const Calendar&) const = default;
};

Calendar ToCalendar(std::int64_t inMilliseconds);
std::int64_t FromCalendar(const Calendar& inCalendar);
// Local time of this machine.
Calendar LocalNow();

// ISO 8601: "2026-01-31T12:00:00.000Z"; the fraction may be short or missing. Returns nullopt for anything else.
std::optional<std::int64_t> Parse(std::string_view inText);
std::string Write(std::int64_t inMilliseconds);
// "January 31, 2026", whatever the player's language.
std::string LongDate(std::int64_t inMilliseconds);
// "2026-01-31", in the local time zone.
std::string PlainDate(std::int64_t inMilliseconds);
// In the date format of this machine's locale; like PlainDate if no locale is set.
std::string ShortDate(std::int64_t inMilliseconds);

} // namespace Dates
