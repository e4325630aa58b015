#include "apps/heist/LockstepClock.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Application.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "service/Server.h"

#include <cstdio>
#include <exception>

namespace
{

// Returns the exit status.
int BackUp(const std::string& inFolder, const std::string& inCopy)
{
	try
	{
		service::BackUpBackend(inFolder, inCopy);
		return 0;
	}
	catch (const std::exception& error)
	{
		std::fprintf(stderr, "The backup failed: %s\n", error.what());
		return 1;
	}
}

} // namespace

int RunBackendRole(const Options& inOptions)
{
	inOptions.RejectUnknownOptions({"backend", "port", "data", "certificate", "key", "ahead", "backup"});
	engine::Log::SetProcessName("backend");
	if (LockstepClock::Follow())
	{
		LockstepClock::LeaveBarrier();
	}
	else
	{
		// The backend runs no frames, so its log uses real time.
		engine::ClockOverrides::SetLogClock([] {
			static const double start = engine::Time::Real();
			return engine::Time::Real() - start;
		});
	}
	const std::string folder = inOptions.Text("data", engine::Storage::Folder() + "/backend");
	if (inOptions.Has("backup"))
	{
		return BackUp(folder, inOptions.Text("backup"));
	}
	const bool isWatched = Terminal::IsWatched();
	if (isWatched)
	{
		Terminal::KeepLogIn(folder + "/log.txt");
	}
	service::ServerSettings settings;
	settings.DataFolder = engine::Resources::DataFolder();
	settings.Folder = folder;
	settings.Changes = Secret("HEIST_CHANGES");
	settings.Port = static_cast<int>(inOptions.Number("port", 0.0, 0.0, 0xFFFF));
	settings.CertificateFile = inOptions.Text("certificate");
	settings.KeyFile = inOptions.Text("key");
	settings.MatchmakingKey = Secret("HEIST_MATCHMAKING_KEY");
	settings.TitleKey = Secret("HEIST_TITLE_SECRET_KEY");
	settings.AheadSeconds = inOptions.Number("ahead", 0.0);
	try
	{
		service::RunBackend(settings, engine::Application::IsQuitting, [&inOptions, isWatched](int inPort) {
			if (isWatched)
			{
				Terminal::Tell("The backend listens on port " + std::to_string(inPort));
				return;
			}
			engine::Log::Information("Serves at port " + std::to_string(inPort));
			if (!inOptions.Has("port") || inOptions.Number("port", 0.0) == 0.0)
			{
				std::printf("port %d\n", inPort);
				std::fflush(stdout);
			}
		});
		return 0;
	}
	catch (const std::exception& error)
	{
		const std::string text = std::string("The backend cannot run: ") + error.what();
		std::fprintf(stderr, "%s\n", text.c_str());
		Terminal::Show(text);
		return 1;
	}
}
