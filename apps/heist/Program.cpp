#include "apps/heist/Program.h"

#include "apps/heist/LockstepClock.h"
#include "apps/heist/Options.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Application.h"
#include "engine/core/Check.h"
#include "engine/core/Log.h"
#include "game/ExecutionOrder.h"
#include "game/core/scene/Physics.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/net/schema/SchemaCatalogue.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace
{

// Whether program and data are from different builds, as after a copy that could not overwrite the running program. The
// version check would accept such a peer, and every match would break off. Changed maps don't count, so that they can
// be tried before the next build.
bool IsBesideDataOfAnotherBuild()
{
	const std::string build = NetHashLoader::LoadHashFromResource();
	return !build.empty() && !build.starts_with(SchemaCatalogue::Hash());
}

[[noreturn]] void EndWith(const std::string& inText)
{
	std::fprintf(stderr, "%s\n", inText.c_str());
	Terminal::Show(inText);
	std::exit(Terminal::ERROR_SHOWN);
}

// A full disk or a missing permission is no fault of the program, so it needs no stack trace.
int Run(const Role& inRole, const Options& inOptions)
{
	try
	{
		return inRole.Run(inOptions);
	}
	catch (const std::filesystem::filesystem_error& error)
	{
		EndWith(error.what());
	}
}

} // namespace

void EndWithUsage(const std::string& inProblem)
{
	EndWith(inProblem + ". All options: --help");
}

int RunProgram(int inCount, char** inArguments, const char* inUsage, std::span<const Role> inRoles)
{
	const Options options(inCount, inArguments);
	if (options.Has("help"))
	{
		std::fputs(inUsage, stdout);
		return 0;
	}
	// Graceful shutdown: ends the program after the current frame, or after the current requests.
	const auto quit = [](int) { engine::Application::Quit(); };
	std::signal(SIGINT, quit);
	std::signal(SIGTERM, quit);
	// Sent when the terminal is closed. nohup ignores it.
	if (std::signal(SIGHUP, quit) == SIG_IGN)
	{
		std::signal(SIGHUP, SIG_IGN);
	}
	// Some launchers leave it ignored. Then waitpid would never report the end of a child process.
	std::signal(SIGCHLD, SIG_DFL);
	engine::ReportCrashes();
	LockstepClock::Follow();
	SetUpExecutionOrder();
	Physics::SetUpCollisionMatrix();
	const Role& role = *std::find_if(inRoles.begin(), inRoles.end() - 1,
	                                 [&](const Role& inRole) { return options.Has(inRole.Option); });
	if (role.IsConnected && IsBesideDataOfAnotherBuild())
	{
		EndWith("The program and its data are from different builds: install both again");
	}
	const int status = Run(role, options);
	// Internal errors make the exit status 1, even if the program has continued.
	return status == 0 && engine::Log::InternalErrorCount() > 0 ? 1 : status;
}
