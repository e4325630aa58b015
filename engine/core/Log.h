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

// Logs to standard output, one line per message: game time, process name, text. Never log a secret.
//
//     Log::Warning("{} has no clip '{}'", LogName(), name);
class Log
{
public:
	using Sink = std::function<void(LogLevel, std::string_view)>;

	// For debugging: written only if the environment variable HEIST_DEBUG is set.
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

	// Logs an exception of a callback, listener or task, with the name of its owner. Counts as an internal error.
	static void Exception(std::string_view inSource, const std::exception& inError);
	// Logs an error that only a bug can cause.
	static void InternalError(std::string_view inText);
	// Internal errors of this process, except those logged while a sink was set. They make tests fail and the process
	// exit with status 1.
	static int InternalErrorCount();
	static void Write(LogLevel inLevel, std::string_view inText);

	// Such as "server" or "client 3"; part of every line.
	static void SetProcessName(std::string inName);
	// Also passes every message to the sink; an empty function removes it. For tests and log files.
	static void SetSink(Sink inSink);

private:
	static void WriteFormatted(LogLevel inLevel, fmt::string_view inText, fmt::format_args inValues);
};

} // namespace engine
