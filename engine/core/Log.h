#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine
{

enum class LogLevel
{
	Information,
	Warning,
	Error
};

// One line a message on standard output: the game time, the process it comes from, the text. Never a secret.
class Log
{
public:
	using Sink = std::function<void(LogLevel, std::string_view)>;

	static void Information(std::string_view inText) { Write(LogLevel::Information, inText); }
	static void Warning(std::string_view inText) { Write(LogLevel::Warning, inText); }
	static void Error(std::string_view inText) { Write(LogLevel::Error, inText); }
	// What a callback, listener or task threw, with the name of whom it belongs to.
	static void Exception(std::string_view inSource, const std::exception& inError);
	static void Write(LogLevel inLevel, std::string_view inText);

	// "server", "client 3": stands in front of every line.
	static void SetProcessName(std::string inName);
	// Hears every message as well; an empty function takes it away. Tests and log files use it.
	static void SetSink(Sink inSink);
};

} // namespace engine
