/*
 * Writes each message as one line to standard output and hands its original text to an optional
 * sink. Formatted messages, exceptions and internal errors all end in Write, so filtering and
 * layout happen in one place. Process name, sink, clock and error count are shared by the whole
 * process. The control blocks of Trackable are here too: counted references keep a block alive
 * after its object, so that a holder can still see that the object is over.
 */
#include "engine/core/Log.h"

#include "engine/core/Check.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Time.h"
#include "engine/core/TypeNames.h"

#include <cstdio>
#include <cstdlib>
#include <typeinfo>
#include <unistd.h>

namespace engine
{

namespace
{

std::string& ProcessName()
{
	static std::string name = "game";
	return name;
}

Log::Sink& TheSink()
{
	static Log::Sink sink;
	return sink;
}

int g_InternalErrors = 0;
double (*g_Clock)() = &Time::Now;

bool IsSilent(LogLevel inLevel)
{
	// Read once, at the first message; later changes to the environment have no effect.
	static const bool hasDebug = std::getenv("HEIST_DEBUG") != nullptr;
	return inLevel == LogLevel::Debug && !hasDebug;
}

} // namespace

void Log::WriteFormatted(LogLevel inLevel, fmt::string_view inText, fmt::format_args inValues)
{
	if (!IsSilent(inLevel))
	{
		Write(inLevel, fmt::vformat(inText, inValues));
	}
}

void Log::Write(LogLevel inLevel, std::string_view inText)
{
	if (IsSilent(inLevel))
	{
		return;
	}
	// At 12.5 seconds the line starts with "[  12.50] game     ". A process name too long for the
	// buffer is cut off.
	char start[64];
	std::snprintf(start, sizeof(start), "[%7.2f] %-9s", g_Clock(), ProcessName().c_str());
	std::string line = start;
	line += inLevel == LogLevel::Error ? "error: " : inLevel == LogLevel::Warning ? "warning: " : "";
	for (const char character : inText)
	{
		// Keeps each message on one line, even if it contains untrusted text.
		line += character == '\n'                              ? std::string_view(" | ")
		        : static_cast<unsigned char>(character) < 0x20 ? std::string_view(" ")
		                                                       : std::string_view(&character, 1);
	}
	line += '\n';
	// In one write, because several processes share the output.
	const ssize_t written = ::write(STDOUT_FILENO, line.data(), line.size());
	static_cast<void>(written);
	if (TheSink())
	{
		TheSink()(inLevel, inText);
	}
}

void Log::Exception(std::string_view inSource, const std::exception& inError)
{
	InternalError(std::string(inSource) + " failed: " + inError.what());
}

void Log::InternalError(std::string_view inText)
{
	g_InternalErrors += TheSink() ? 0 : 1;
	Error(inText);
}

int Log::InternalErrorCount()
{
	return g_InternalErrors;
}

void Log::SetProcessName(std::string inName)
{
	ProcessName() = std::move(inName);
}

void ClockOverrides::SetLogClock(double (*inSeconds)())
{
	g_Clock = inSeconds;
}

void Log::SetSink(Sink inSink)
{
	TheSink() = std::move(inSink);
}

void LogListenerError(const std::exception& inError, const Trackable* inOwner)
{
	// The cast gives nullptr for a missing owner as well as for one that isn't a component.
	const auto* component = dynamic_cast<const Component*>(inOwner);
	Log::Exception(component != nullptr ? "a listener of " + component->LogName() : "a listener", inError);
}

void details::FailNullRef(const std::type_info& inTarget)
{
	FailCheck(("there is no " + ShortTypeName(inTarget)).c_str(), __FILE__, __LINE__);
}

Trackable::ControlBlock* Trackable::GetControlBlock() const
{
	if (m_ControlBlock == nullptr)
	{
		// Created on first demand. The one reference is the object's own, which Expire gives back.
		m_ControlBlock = new ControlBlock{1, false};
	}
	return m_ControlBlock;
}

void Trackable::Release(ControlBlock* inBlock)
{
	if (inBlock != nullptr && --inBlock->References == 0)
	{
		delete inBlock;
	}
}

void Trackable::Expire()
{
	if (m_ControlBlock != nullptr)
	{
		// Marked before the release, because that may delete the block. The exchange clears the
		// pointer, so a second call does nothing.
		m_ControlBlock->IsOver = true;
		Release(std::exchange(m_ControlBlock, nullptr));
	}
}

} // namespace engine
