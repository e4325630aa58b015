#include "game/backend/matchmaking/ThrottledLog.h"

#include "engine/core/Time.h"

void ThrottledLog::Write(engine::LogLevel inLevel, const std::string& inText)
{
	constexpr double MINUTE = 60.0;
	constexpr int MAX_LINES = 500; // eight players joining and leaving need far fewer
	const double now = engine::Time::Now();
	if (now - s_Begin >= MINUTE)
	{
		s_Begin = now;
		s_Lines = 0;
	}
	++s_Lines;
	if (s_Lines <= MAX_LINES)
	{
		engine::Log::Write(inLevel, inText);
	}
	else if (s_Lines == MAX_LINES + 1)
	{
		engine::Log::Warning("More than {} messages about clients within a minute: the rest of it is not logged",
		                     MAX_LINES);
	}
}
