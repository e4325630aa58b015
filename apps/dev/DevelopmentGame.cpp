/*
 * Runs the development game in the mode that its options select, and carries out one of the modes
 * itself: a playthrough by a scripted player when there is no display or the headless option is
 * set. For that it locks and empties a folder, makes it the storage folder, starts the local
 * services and lets them play two stages in turn. Afterwards it ends the services, prints a
 * summary and turns the outcome into the exit code. The lock is held until the playthrough
 * returns.
 */
#include "apps/dev/PlaythroughLog.h"
#include "apps/dev/Roles.h"
#include "apps/heist/LocalServices.h"
#include "apps/heist/LockstepClock.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Application.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/render/Window.h"
#include "service/storage/Database.h"

#include <cstdio>
#include <filesystem>
#include <limits>
#include <sstream>

namespace
{

enum class WalkEnd
{
	Complete,
	OutOfTime,
	Interrupted // by a signal
};

// Prints what the scripted player has done, and where its screenshots are.
void TellSummary(bool inIsWell, WalkEnd inEnd, const std::string& inPictures)
{
	std::istringstream summary(PlaythroughLog::Summary());
	for (std::string line; std::getline(summary, line);)
	{
		Terminal::Tell(line);
	}
	if (!inPictures.empty())
	{
		Terminal::Tell("Screenshots: " + inPictures);
	}
	if (inEnd == WalkEnd::OutOfTime)
	{
		Terminal::Tell("This machine is slow or busy, so the rest was left out after a few minutes");
	}
	// A failure hides an interruption: with inIsWell false, the error text is printed whatever
	// inEnd says. Running out of time still counts as well and only adds the line above.
	const char* const result =
	    inEnd == WalkEnd::Interrupted ? "Interrupted, so the rest was left out" : "All went well";
	Terminal::Tell(inIsWell ? result : "Something went wrong: see the lines with 'error' in the log");
}

// Locks the folder of the scripted playthrough and deletes what an earlier one has left. Returns nullptr and prints the
// reason if this isn't possible.
std::unique_ptr<service::FolderLock> TakeEmptyFolder(const std::string& inFolder)
{
	std::error_code error;
	// A failure here doesn't stop the function. If locking then throws, the message prefers this
	// error, because it is the earlier cause.
	std::filesystem::create_directories(inFolder, error);
	std::unique_ptr<service::FolderLock> lock;
	try
	{
		lock = LocalServices::LockAccount(inFolder);
	}
	catch (const service::StorageError& problem)
	{
		std::fprintf(stderr, "The game cannot write to %s: %s. --player names another folder\n", inFolder.c_str(),
		             error ? error.message().c_str() : problem.what());
		return nullptr;
	}
	if (lock == nullptr)
	{
		std::fprintf(stderr, "The game is already playing by itself in %s. --player names another folder\n",
		             inFolder.c_str());
		return nullptr;
	}
	for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(inFolder))
	{
		// The entry named lock has to survive the clean-up, because the lock on this folder has
		// just been taken.
		if (entry.path().filename() != "lock")
		{
			std::filesystem::remove_all(entry.path());
		}
	}
	return lock;
}

// Without a display, a scripted new player goes through the game and logs what happens. All processes run in lockstep,
// faster than real time.
int RunScriptedPlaythrough(const Options& inOptions)
{
	constexpr double FAST = 20.0;
	// With an infinite end, the time checks below never fire and each stage gets unlimited time.
	constexpr double NEVER = std::numeric_limits<double>::infinity();
	const bool isHeadless = inOptions.Has("headless");
	// Ends the playthrough after this time at the latest, because the user may be waiting for the screenshots.
	const double end = isHeadless ? NEVER : engine::Time::Real() + 270.0;
	const std::string folder = engine::Storage::Folder() + "/played-by-itself";
	// Declared before the services, so it is released after they are destroyed.
	const std::unique_ptr<service::FolderLock> lock = TakeEmptyFolder(folder);
	if (lock == nullptr)
	{
		return 1;
	}
	engine::Storage::SetFolder(folder);
	std::vector<std::string> arguments = LocalServices::ClientOptions(inOptions);
	arguments.insert(arguments.end(), {"--name", "Anna"});
	if (inOptions.Has("diary"))
	{
		arguments.emplace_back("--diary");
	}
	// The flashes option wins: if headless is set as well, the clients get only --flashes and its
	// value.
	if (inOptions.Has("flashes"))
	{
		arguments.insert(arguments.end(), {"--flashes", inOptions.Text("flashes")});
	}
	else if (isHeadless)
	{
		arguments.emplace_back("--headless");
	}
	if (!isHeadless)
	{
		Terminal::KeepLogIn(folder + "/log.txt");
		Terminal::Tell("There is no display, so the game plays by itself for a few minutes");
	}
	LockstepClock::Begin();
	LocalServices service(folder, std::to_string(inOptions.Has("speed") ? inOptions.Speed() : FAST));
	if (!service.HasStarted())
	{
		return 1;
	}
	bool isWell = true;
	for (const char* stage : {"newcomer", inOptions.Has("whole") ? "whole" : "return"})
	{
		std::vector<std::string> all = arguments;
		all.insert(all.end(), {"--road", stage});
		// A stage skipped for lack of time or because of a signal doesn't count as a failure, but
		// a failed stage prevents the next one. The stages share the 270 seconds: if the second
		// starts after 200, it gets 70.
		const bool isOver = engine::Time::Real() > end || engine::Application::IsQuitting();
		isWell = isWell && (isOver || service.Play(all, end - engine::Time::Real()) == 0);
	}
	const WalkEnd how = engine::Application::IsQuitting() ? WalkEnd::Interrupted
	                    : engine::Time::Real() > end      ? WalkEnd::OutOfTime
	                                                      : WalkEnd::Complete;
	// End() comes first in the condition, so that the services are ended even after a failed
	// stage.
	isWell = service.End() && isWell;
	TellSummary(isWell, how, isHeadless ? "" : folder + "/pictures");
	return isWell && how != WalkEnd::Interrupted ? 0 : 1;
}

} // namespace

int RunDevelopmentGame(const Options& inOptions)
{
	if (inOptions.Has("service"))
	{
		return RunDevelopmentClient(inOptions);
	}
	if (inOptions.Has("screenshot"))
	{
		return RunMatchOfEight(inOptions);
	}
	// The two modes above return before this check, so their options needn't be in the list.
	inOptions.RejectUnknownOptions({"headless", "speed", "player", "whole", "width", "height", "diary", "flashes"});
	// Must precede the scripted playthrough, which puts its own folder inside this one.
	engine::Storage::SetFolder(inOptions.Text("player", engine::Storage::Folder()));
	if (engine::Window::DisplayName().empty() || inOptions.Has("headless"))
	{
		return RunScriptedPlaythrough(inOptions);
	}
	return PlayAtWindow(inOptions,
	                    inOptions.Has("diary") ? std::vector<std::string>{"--diary"} : std::vector<std::string>{});
}
