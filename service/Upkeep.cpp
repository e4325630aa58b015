#include "service/Upkeep.h"

#include "engine/core/Log.h"
#include "service/Backend.h"
#include "service/functions/Matches.h"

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

} // namespace

void DoUpkeep(Backend& inBackend, bool inAlsoSessions)
{
	BookDefeats(inBackend);
	Try(inBackend, "Upkeep of matches", [&] { inBackend.Matches.Tick(); });
	Try(inBackend, "Upkeep of parties", [&] { inBackend.OpenParties.Tick(); });
	if (inAlsoSessions)
	{
		Try(inBackend, "Upkeep of sessions", [&] { inBackend.ActiveSessions.Tick(Clock::Now()); });
	}
	inBackend.Online.Tick(Clock::Now());
	inBackend.Events.Flush();
}

} // namespace service
