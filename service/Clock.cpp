#include "service/Clock.h"

#include <chrono>
#include <cstdio>
#include <ctime>

namespace service
{

Milliseconds Clock::Now()
{
	using namespace std::chrono;
	return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + s_Ahead + s_Wrong;
}

Milliseconds Clock::Steady()
{
	using namespace std::chrono;
	return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count() + s_Ahead;
}

std::string DateText(Milliseconds inTime)
{
	const std::time_t seconds = inTime / SECOND;
	std::tm date{};
	gmtime_r(&seconds, &date);
	char text[64];
	std::snprintf(text, sizeof(text), "%04d-%02d-%02dT%02d:%02d:%02d.%03dZ", date.tm_year + 1900, date.tm_mon + 1,
	              date.tm_mday, date.tm_hour, date.tm_min, date.tm_sec, static_cast<int>(inTime % SECOND));
	return text;
}

Milliseconds TimeOfDay(const std::string& inDay)
{
	std::tm date{};
	const char* end = strptime(inDay.c_str(), "%Y-%m-%d", &date);
	return end != nullptr && *end == '\0' ? static_cast<Milliseconds>(timegm(&date)) * SECOND : -1;
}

} // namespace service
