/*
 * Converts between timestamps, calendar fields and texts. `ToCalendar` and `FromCalendar` do the
 * calculation in UTC, and `Parse`, `Write` and `LongDate` build on them. `PlainDate` and
 * `ShortDate` go through `ToLocal` instead, so near midnight they can show another day than
 * `LongDate` for the same timestamp.
 */
#include "game/core/text/Dates.h"

#include <chrono>
#include <cstdio>
#include <ctime>
#include <langinfo.h>
#include <locale.h>

namespace Dates
{

namespace
{

using Milliseconds = std::chrono::sys_time<std::chrono::milliseconds>;

constexpr const char* MONTHS[] = {"January", "February", "March",     "April",   "May",      "June",
                                  "July",    "August",   "September", "October", "November", "December"};

std::tm ToLocal(std::int64_t inMilliseconds)
{
	const std::time_t seconds = static_cast<std::time_t>(inMilliseconds / 1000);
	std::tm date{};
	localtime_r(&seconds, &date);
	return date;
}

} // namespace

Calendar ToCalendar(std::int64_t inMilliseconds)
{
	const Milliseconds time{std::chrono::milliseconds(inMilliseconds)};
	// Rounds down even before 1970, so the time of day is never negative: -1 becomes 23:59:59.999
	// on December 31, 1969.
	const auto day = std::chrono::floor<std::chrono::days>(time);
	const std::chrono::year_month_day date(day);
	const std::chrono::hh_mm_ss clock(time - day);
	return {static_cast<int>(date.year()),
	        static_cast<int>(static_cast<unsigned>(date.month())),
	        static_cast<int>(static_cast<unsigned>(date.day())),
	        static_cast<int>(clock.hours().count()),
	        static_cast<int>(clock.minutes().count()),
	        static_cast<int>(clock.seconds().count()),
	        static_cast<int>(clock.subseconds().count())};
}

// The month must be from 1 to 12. Other fields may be too large and carry over: February 31, 2026
// becomes March 3, and hour 24 becomes midnight of the next day. `Parse` relies on this to detect
// wrong dates.
std::int64_t FromCalendar(const Calendar& inCalendar)
{
	const std::chrono::sys_days day = std::chrono::year(inCalendar.Year) /
	                                  std::chrono::month(static_cast<unsigned>(inCalendar.Month)) /
	                                  std::chrono::day(static_cast<unsigned>(inCalendar.Day));
	const Milliseconds time = day + std::chrono::hours(inCalendar.Hour) + std::chrono::minutes(inCalendar.Minute) +
	                          std::chrono::seconds(inCalendar.Second) +
	                          std::chrono::milliseconds(inCalendar.Millisecond);
	return time.time_since_epoch().count();
}

Calendar LocalNow()
{
	const std::time_t now = std::time(nullptr);
	std::tm local{};
	localtime_r(&now, &local);
	// `tm` counts years from 1900 and months from 0.
	return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec, 0};
}

std::optional<std::int64_t> Parse(std::string_view inText)
{
	const std::string text(inText);
	Calendar date;
	int length = 0;
	// `%n` stores how many characters were read, but doesn't count as a field, so a full match
	// returns 6.
	if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &date.Year, &date.Month, &date.Day, &date.Hour,
	                &date.Minute, &date.Second, &length) != 6)
	{
		return std::nullopt;
	}
	std::string_view rest = std::string_view(text).substr(static_cast<std::size_t>(length));
	if (rest.starts_with('.'))
	{
		rest.remove_prefix(1);
		// The first digit is worth 100 ms, so ".5" gives 500 and ".25" gives 250. From the fourth
		// digit on, `worth` is 0, and further digits are read but add nothing.
		for (int worth = 100; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; worth /= 10, rest.remove_prefix(1))
		{
			date.Millisecond += (rest[0] - '0') * worth;
		}
	}
	// Rejects dates such as February 31, which would silently become another day.
	const std::int64_t time = date.Month >= 1 && date.Month <= 12 ? FromCalendar(date) : -1;
	// The calendar of the timestamp must equal the fields that were read, which also rejects hour
	// 24 or second 60. Month 13 gets -1 above, a time in December, and so fails here, too.
	return rest == "Z" && date.Month >= 1 && ToCalendar(time) == date ? std::optional(time) : std::nullopt;
}

std::string Write(std::int64_t inMilliseconds)
{
	const Calendar date = ToCalendar(inMilliseconds);
	char text[80];
	std::snprintf(text, sizeof(text), "%04d-%02d-%02dT%02d:%02d:%02d.%03dZ", date.Year, date.Month, date.Day, date.Hour,
	              date.Minute, date.Second, date.Millisecond);
	return text;
}

std::string LongDate(std::int64_t inMilliseconds)
{
	const Calendar date = ToCalendar(inMilliseconds);
	return std::string(MONTHS[date.Month - 1]) + " " + std::to_string(date.Day) + ", " + std::to_string(date.Year);
}

std::string PlainDate(std::int64_t inMilliseconds)
{
	const std::tm date = ToLocal(inMilliseconds);
	char text[80];
	std::strftime(text, sizeof(text), "%Y-%m-%d", &date);
	return text;
}

std::string ShortDate(std::int64_t inMilliseconds)
{
	// The empty name selects the locale from the environment.
	const locale_t machine = newlocale(LC_TIME_MASK, "", nullptr);
	if (machine == nullptr)
	{
		return PlainDate(inMilliseconds);
	}
	const std::tm date = ToLocal(inMilliseconds);
	char text[80] = "";
	// This is the date format of the "C" locale, which applies if none is set.
	const bool isSet = std::string_view(nl_langinfo_l(D_FMT, machine)) != "%m/%d/%y";
	if (isSet)
	{
		strftime_l(text, sizeof(text), "%x", &date, machine);
	}
	// The format text above belongs to the locale, so it must be compared before this call.
	freelocale(machine);
	return isSet ? text : PlainDate(inMilliseconds);
}

} // namespace Dates
