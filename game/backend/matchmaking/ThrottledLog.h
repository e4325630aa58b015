#pragma once

#include "engine/core/Log.h"

#include <string>

// Tells what happens at the server's door. Anybody can knock there as often as he likes, so that only the first lines
// of each minute are written.
class ThrottledLog
{
public:
	static void Information(const std::string& inText) { Write(engine::LogLevel::Information, inText); }
	static void Warning(const std::string& inText) { Write(engine::LogLevel::Warning, inText); }
	static void Error(const std::string& inText) { Write(engine::LogLevel::Error, inText); }

private:
	static void Write(engine::LogLevel inLevel, const std::string& inText);

	static inline double s_Begin = 0.0; // game time of the present minute
	static inline int s_Lines = 0;
};
