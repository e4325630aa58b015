/*
 * Formats the wall clock, cut to whole seconds, as local time; the result takes eight characters
 * plus the terminator.
 */
#include "game/core/text/Timestamp.h"

#include "engine/core/Time.h"

#include <ctime>

std::string NetStateUtils::GetTimestampAsString()
{
	const auto now = static_cast<std::time_t>(engine::Time::WallClockMilliseconds() / 1000);
	std::tm local{};
	localtime_r(&now, &local);
	char text[16];
	std::strftime(text, sizeof(text), "%H:%M:%S", &local);
	return text;
}
