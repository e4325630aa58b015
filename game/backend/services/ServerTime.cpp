#include "game/backend/services/ServerTime.h"

#include "engine/core/Time.h"
#include "game/core/text/Dates.h"

#include <cmath>

namespace
{

constexpr std::int64_t MINUTE_MS = 60'000;
constexpr std::int64_t DAY_MS = 24 * 60 * MINUTE_MS;

} // namespace

std::int64_t ServerTime::LocalTimeMs()
{
	return std::llround(engine::Time::RealWithSleep() * 1000.0);
}

bool ServerTime::IsNextDay() const
{
	return GetTimeMs() / DAY_MS > Time / DAY_MS;
}

int ServerTime::GetIntDate(std::int64_t inTimeMs)
{
	const Dates::Calendar date = Dates::ToCalendar(inTimeMs);
	return std::stoi(AddZero(date.Day) + AddZero(date.Hour) + AddZero(date.Minute) + AddZero(date.Second));
}

std::int64_t ServerTime::SecondsSince(int inIntDate) const
{
	const std::int64_t now = GetTimeMs();
	// The latest day with that number. Starts a minute ahead, because clocks differ.
	std::int64_t day = (now + MINUTE_MS) / DAY_MS * DAY_MS;
	for (int i = 0; i < 31 && Dates::ToCalendar(day).Day != inIntDate / 1000000; ++i)
	{
		day -= DAY_MS;
	}
	const int hour = inIntDate / 10000 % 100;
	const int minute = inIntDate / 100 % 100;
	const int second = inIntDate % 100;
	return (now - day) / 1000 - ((hour * 60 + minute) * 60 + second);
}

std::string ServerTime::AddZero(int inValue)
{
	return (inValue <= 9 ? "0" : "") + std::to_string(inValue);
}
