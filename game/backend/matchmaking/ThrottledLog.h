#pragma once

#include "engine/core/Log.h"

#include <string>

// Rate-limited log for connection attempts, which any client can cause: writes only the first lines of each minute.
class ThrottledLog
{
public:
	static void Information(const std::string& inText) { Write(engine::LogLevel::Information, inText); }
	static void Warning(const std::string& inText) { Write(engine::LogLevel::Warning, inText); }
	static void Error(const std::string& inText) { Write(engine::LogLevel::Error, inText); }

private:
	static void Write(engine::LogLevel inLevel, const std::string& inText);

	static inline double s_Begin = 0.0; // game time at which the current minute began
	static inline int s_Lines = 0;
};
