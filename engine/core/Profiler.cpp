/*
 * Sums up the time spent in each phase of the running frame, then publishes the sums and
 * optionally logs them. Scopes add to Present when they are destroyed, and EndFrame moves the sums
 * to Last, from which the getters read. The setters change the path or a flag and leave it to
 * UpdateFile to open or close the file accordingly.
 */
#include "engine/core/Profiler.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <array>
#include <chrono>
#include <fstream>
#include <iomanip>
#include <utility>

namespace engine
{

namespace
{

using Phases = std::array<std::int64_t, Profiler::PHASE_COUNT>;

struct State
{
	Phases Present{};
	Phases Last{};
	std::string Path = "profiler.log";
	bool IsLogging = false;
	bool IsEnabled = false;
	std::ofstream File;
};

State& TheState()
{
	static State state;
	return state;
}

std::int64_t Now()
{
	return std::chrono::steady_clock::now().time_since_epoch() / std::chrono::nanoseconds(1);
}

void UpdateFile()
{
	State& state = TheState();
	const bool isWriting = state.IsLogging && state.IsEnabled;
	// The file is already in the wanted state. Without this, repeated setter calls would write the
	// header again.
	if (isWriting == state.File.is_open())
	{
		return;
	}
	if (!isWriting)
	{
		state.File.close();
		return;
	}
	state.File.open(state.Path, std::ios::app);
	if (!state.File)
	{
		state.File.clear();
		// Switched off so that later setter calls don't repeat the error; SetLogging(true) tries
		// again.
		state.IsLogging = false;
		Log::Error("The profiler can't write " + state.Path);
		return;
	}
	state.File << "time";
	for (int phase = 0; phase < Profiler::PHASE_COUNT; ++phase)
	{
		state.File << ' ' << EnumName(static_cast<Profiler::Phase>(phase));
	}
	state.File << '\n';
}

} // namespace

std::int64_t Profiler::Nanoseconds(Phase inPhase)
{
	return TheState().Last[inPhase];
}

void Profiler::SetLogFile(std::string inPath)
{
	// Closed first, because UpdateFile leaves an open file alone and would go on writing to the
	// old path.
	TheState().File.close();
	TheState().Path = std::move(inPath);
	UpdateFile();
}

void Profiler::SetLogging(bool inIsLogging)
{
	TheState().IsLogging = inIsLogging;
	UpdateFile();
}

void Profiler::SetEnabled(bool inIsEnabled)
{
	TheState().IsEnabled = inIsEnabled;
	UpdateFile();
}

Profiler::Scope::Scope(Phase inPhase) : m_Phase(inPhase), m_Start(Now())
{
}

Profiler::Scope::~Scope()
{
	// Added, not assigned: a phase may have several scopes in a frame. Time in nested scopes
	// counts for each of them.
	TheState().Present[m_Phase] += Now() - m_Start;
}

void Profiler::EndFrame()
{
	State& state = TheState();
	// Must come before the output below, since Milliseconds reads Last. It also restarts the sums
	// at zero.
	state.Last = std::exchange(state.Present, {});
	if (state.File.is_open())
	{
		state.File << std::fixed << std::setprecision(3) << Time::Now();
		for (int phase = 0; phase < PHASE_COUNT; ++phase)
		{
			state.File << ' ' << Milliseconds(static_cast<Phase>(phase));
		}
		state.File << '\n';
	}
}

} // namespace engine
