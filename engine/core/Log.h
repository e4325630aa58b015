#pragma once

#include <fmt/core.h>

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine
{

enum class LogLevel
{
	Debug,
	Information,
	Warning,
	Error
};

// One line a message on standard output: the game time, the process it comes from, the text. Never a secret.
//
//     Log::Warning("{} has no clip '{}'", LogName(), name);
class Log
{
public:
	using Sink = std::function<void(LogLevel, std::string_view)>;

	// For whoever looks for a fault: silent unless the environment has HEIST_DEBUG.
	static void Debug(std::string_view inText) { Write(LogLevel::Debug, inText); }

	static void Information(std::string_view inText) { Write(LogLevel::Information, inText); }
	static void Warning(std::string_view inText) { Write(LogLevel::Warning, inText); }
	static void Error(std::string_view inText) { Write(LogLevel::Error, inText); }
	template <class... Values>
	requires(sizeof...(Values) > 0) static void Debug(fmt::format_string<Values...> inText, Values&&... inValues)
	{
		WriteFormatted(LogLevel::Debug, inText, fmt::make_format_args(inValues...));
	}
	template <class... Values>
	requires(sizeof...(Values) > 0) static void Information(fmt::format_string<Values...> inText, Values&&... inValues)
	{
		WriteFormatted(LogLevel::Information, inText, fmt::make_format_args(inValues...));
	}
	template <class... Values>
	requires(sizeof...(Values) > 0) static void Warning(fmt::format_string<Values...> inText, Values&&... inValues)
	{
		WriteFormatted(LogLevel::Warning, inText, fmt::make_format_args(inValues...));
	}
	template <class... Values>
	requires(sizeof...(Values) > 0) static void Error(fmt::format_string<Values...> inText, Values&&... inValues)
	{
		WriteFormatted(LogLevel::Error, inText, fmt::make_format_args(inValues...));
	}

	// What a callback, listener or task threw, with the name of whom it belongs to. It is a mistake.
	static void Exception(std::string_view inSource, const std::exception& inError);
	// An error that only our own code can have caused.
	static void InternalError(std::string_view inText);
	// How many there were in this process while no sink listened. Tests fail by them, and so does the program's status.
	static int InternalErrorCount();
	static void Write(LogLevel inLevel, std::string_view inText);

	// "server", "client 3": stands in front of every line.
	static void SetProcessName(std::string inName);
	// Hears every message as well; an empty function takes it away. Tests and log files use it.
	static void SetSink(Sink inSink);

private:
	static void WriteFormatted(LogLevel inLevel, fmt::string_view inText, fmt::format_args inValues);
};

} // namespace engine
