#include "service/Upkeep.h"

#include "engine/core/Log.h"
#include "service/Backend.h"
#include "service/functions/Matches.h"

#include <algorithm>
#include <ctime>
#include <utility>

namespace service
{

namespace
{

// Runs a step as a transaction. Returns false if it failed because of our own data or code, so that it would fail
// again.
template <class Step>
bool Try(Backend& inBackend, const char* inName, const Step& inStep)
{
	bool isWorthAnotherTry = true;
	try
	{
		inStep();
		inBackend.Data.EndRequest(true);
		return true;
	}
	catch (const StorageError& error)
	{
		engine::Log::Error(std::string(inName) + " failed, storage error: " + error.what());
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(std::string(inName) + " failed: " + error.what());
		isWorthAnotherTry = false;
	}
	inBackend.Rollback();
	return isWorthAnotherTry;
}

void BookDefeats(Backend& inBackend)
{
	for (const Matchmaker::Defeat& defeat : inBackend.Matches.FinalDefeats())
	{
		if (!Try(inBackend, "Recording a defeat", [&] { RecordDefeat(inBackend, defeat); }))
		{
			Try(inBackend, "Discarding a defeat", [&] { inBackend.Matches.ForgetDefeat(defeat); });
		}
	}
}

// So that hosts see when they need more servers, or a faster machine.
void LogUsage(const Backend& inBackend)
{
	static double processorBefore = 0.0;
	static Milliseconds before = Clock::Steady();
	timespec time{};
	clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
	const double processor = static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
	const Milliseconds now = Clock::Steady();
	const double used = processor - std::exchange(processorBefore, processor);
	const double passed = static_cast<double>(now - std::exchange(before, now)) / SECOND;

	const Matchmaker::Usage usage = inBackend.Matches.CurrentUsage();
	// Players poll only in the menus.
	const auto elsewhere = std::count_if(usage.Playing.begin(), usage.Playing.end(),
	                                     [&](PlayerId inPlayer) { return !inBackend.Online.LastSeen(inPlayer); });
	const auto players = static_cast<int>(inBackend.Online.Count()) + static_cast<int>(elsewhere);
	if (players > 0)
	{
		engine::Log::Information("Players: {} ({} waiting), matches: {}, idle servers: {} ({} outdated), processor: "
		                         "{:.0f} % of a core",
		                         players, usage.Waiting, usage.Matches, usage.IdleServers, usage.OutdatedServers,
		                         used / std::max(passed, 1.0) * 100.0);
	}
}

} // namespace

void DoUpkeep(Backend& inBackend, bool inAlsoSessions)
{
	BookDefeats(inBackend);
	Try(inBackend, "Upkeep of matches", [&] { inBackend.Matches.Tick(); });
	Try(inBackend, "Upkeep of parties", [&] { inBackend.OpenParties.Tick(); });
	if (inAlsoSessions)
	{
		Try(inBackend, "Upkeep of sessions", [&] { inBackend.ActiveSessions.Tick(Clock::Now()); });
		LogUsage(inBackend);
	}
	inBackend.Online.Tick(Clock::Now());
	inBackend.Events.Flush();
}

} // namespace service
