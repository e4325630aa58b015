#include "apps/dev/PlaythroughLog.h"
#include "apps/heist/ChildProcess.h"
#include "apps/heist/LockstepClock.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/render/Window.h"
#include "service/storage/Database.h"

#include <arpa/inet.h>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <limits>
#include <memory>
#include <random>
#include <sstream>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace
{

// Returns a free TCP port of the loopback interface.
int FindFreePort()
{
	const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
	sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
	socklen_t size = sizeof(address);
	bind(socket, reinterpret_cast<sockaddr*>(&address), size);
	getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
	close(socket);
	return ntohs(address.sin_port);
}

// Sets random keys that only the processes of this run share.
void MakeKeys()
{
	for (const char* name : {"HEIST_MATCHMAKING_KEY", "HEIST_TITLE_SECRET_KEY"})
	{
		std::random_device chance;
		std::string key;
		for (int i = 0; i < 8; ++i)
		{
			char part[16];
			std::snprintf(part, sizeof(part), "%08x", chance());
			key += part;
		}
		setenv(name, key.c_str(), 1);
	}
}

using Arguments = std::vector<std::string>;

// Blocks until a server accepts connections on the port, inHasEnded returns true, or some seconds have passed.
void WaitForPort(const std::string& inPort, const std::function<bool()>& inHasEnded)
{
	constexpr int PATIENCE = 1000;
	const sockaddr_in address{
	    AF_INET, htons(static_cast<std::uint16_t>(std::stoi(inPort))), {htonl(INADDR_LOOPBACK)}, {}};
	bool isServed = false;
	for (int i = 0; i < PATIENCE && !isServed && !inHasEnded() && !engine::Application::IsQuitting(); ++i)
	{
		const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
		isServed = connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
		close(socket);
		std::this_thread::sleep_for(std::chrono::milliseconds(isServed ? 0 : 10));
	}
}

// Supervised child process: it is restarted when it exits.
class SupervisedProcess
{
public:
	explicit SupervisedProcess(Arguments inArguments) : m_Arguments(std::move(inArguments)), m_Process(m_Arguments) {}

	bool HasEnded() { return m_Process.HasEnded(); }

	// Restarts the process if it has ended. Call it regularly.
	void Keep()
	{
		constexpr double SECONDS_BETWEEN_STARTS = 2.0; // in case the process exits immediately
		const double now = engine::Time::Real();
		if (m_Process.HasEnded() && now - m_Start > SECONDS_BETWEEN_STARTS)
		{
			Judge(*m_Process.Status());
			m_Process = ChildProcess(m_Arguments);
			m_Start = now;
		}
	}

	// Stops the process. Returns whether every run of it ended without an error.
	bool End()
	{
		Judge(m_Process.Stop());
		return !m_HasFailed;
	}

private:
	void Judge(int inStatus)
	{
		if (inStatus != 0)
		{
			m_HasFailed = true;
			engine::Log::Error("A process has ended with status " + std::to_string(inStatus) + ": " +
			                   m_Arguments.front());
		}
	}

	Arguments m_Arguments;
	ChildProcess m_Process;
	double m_Start = engine::Time::Real();
	bool m_HasFailed = false;
};

// Local backend with two game servers: one for the current match, one for the next.
class LocalServices
{
public:
	LocalServices(const std::string& inFolder, const std::string& inSpeed)
	    : m_Port(std::to_string(FindFreePort())), m_Speed(inSpeed),
	      m_Backend({"--backend", "--port", m_Port, "--data", inFolder + "/backend"})
	{
		WaitForPort(m_Port, [this] { return m_Backend.HasEnded(); });
		m_HasStarted = !m_Backend.HasEnded();
		if (!m_HasStarted)
		{
			Terminal::Tell("The game cannot start without its backend");
			return;
		}
		for (const char* name : {"server1", "server2"})
		{
			m_Servers.emplace_back(Arguments{"--server", "--service", Address(), "--port", "0", "--name", name,
			                                 "--speed", inSpeed, "--data", inFolder + "/" + name});
		}
	}

	// False if the backend could not start. It has printed the reason.
	bool HasStarted() const { return m_HasStarted; }

	// Runs a client until it exits, or for this many seconds of real time, and restarts servers meanwhile. Returns the
	// client's exit status.
	int Play(Arguments inOptions, double inSeconds = std::numeric_limits<double>::infinity())
	{
		inOptions.insert(inOptions.begin(), {"--client", "--service", Address(), "--speed", m_Speed});
		ChildProcess client(inOptions);
		const double end = engine::Time::Real() + inSeconds;
		while (!client.HasEnded() && !engine::Application::IsQuitting() && engine::Time::Real() < end)
		{
			m_Backend.Keep();
			for (SupervisedProcess& server : m_Servers)
			{
				server.Keep();
			}
			std::this_thread::sleep_for(std::chrono::milliseconds(20));
		}
		return client.Stop();
	}

	// Stops the servers first, because they unregister from the backend. Returns whether no process failed.
	bool End()
	{
		bool isWell = true;
		for (SupervisedProcess& server : m_Servers)
		{
			isWell = server.End() && isWell;
		}
		return m_Backend.End() && isWell;
	}

private:
	std::string Address() const { return "http://127.0.0.1:" + m_Port; }

	std::string m_Port;
	std::string m_Speed;
	SupervisedProcess m_Backend;
	std::vector<SupervisedProcess> m_Servers;
	bool m_HasStarted = false;
};

// Arguments for the client: the storage folder, and the options that concern it.
Arguments TellPlayer(const Options& inOptions)
{
	Arguments arguments = {"--player", engine::Storage::Folder()};
	if (inOptions.HasSize())
	{
		const engine::WindowOptions window = inOptions.Window();
		arguments.insert(arguments.end(),
		                 {"--width", std::to_string(window.Width), "--height", std::to_string(window.Height)});
	}
	if (inOptions.Has("diary"))
	{
		arguments.emplace_back("--diary");
	}
	return arguments;
}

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
	const char* const result =
	    inEnd == WalkEnd::Interrupted ? "Interrupted, so the rest was left out" : "All went well";
	Terminal::Tell(inIsWell ? result : "Something went wrong: see the lines with 'error' in the log");
}

// Locks the folder of an account. Returns nullptr if another process still uses it after 5 s, which a game that has
// just been closed may need to exit.
std::unique_ptr<service::FolderLock> TakeAccount(const std::string& inFolder)
{
	constexpr double PATIENCE = 5.0;
	const double end = engine::Time::Real() + PATIENCE;
	std::error_code error;
	std::filesystem::create_directories(inFolder, error);
	while (true)
	{
		try
		{
			return std::make_unique<service::FolderLock>(inFolder);
		}
		catch (const service::FolderTaken&)
		{
			if (engine::Time::Real() > end || engine::Application::IsQuitting())
			{
				return nullptr;
			}
		}
		std::this_thread::sleep_for(std::chrono::milliseconds(50));
	}
}

// Locks the folder of the scripted playthrough and deletes what an earlier one has left. Returns nullptr and prints the
// reason if this isn't possible.
std::unique_ptr<service::FolderLock> TakeEmptyFolder(const std::string& inFolder)
{
	std::error_code error;
	std::filesystem::create_directories(inFolder, error);
	std::unique_ptr<service::FolderLock> lock;
	try
	{
		lock = TakeAccount(inFolder);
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
	constexpr double NEVER = std::numeric_limits<double>::infinity();
	const bool isHeadless = inOptions.Has("headless");
	// Ends the playthrough after this time at the latest, because the user may be waiting for the screenshots.
	const double end = isHeadless ? NEVER : engine::Time::Real() + 270.0;
	const std::string folder = engine::Storage::Folder() + "/played-by-itself";
	const std::unique_ptr<service::FolderLock> lock = TakeEmptyFolder(folder);
	if (lock == nullptr)
	{
		return 1;
	}
	engine::Storage::SetFolder(folder);
	Arguments arguments = TellPlayer(inOptions);
	arguments.insert(arguments.end(), {"--name", "Anna"});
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
		Arguments all = arguments;
		all.insert(all.end(), {"--road", stage});
		const bool isOver = engine::Time::Real() > end || engine::Application::IsQuitting();
		isWell = isWell && (isOver || service.Play(all, end - engine::Time::Real()) == 0);
	}
	const WalkEnd how = engine::Application::IsQuitting() ? WalkEnd::Interrupted
	                    : engine::Time::Real() > end      ? WalkEnd::OutOfTime
	                                                      : WalkEnd::Complete;
	isWell = service.End() && isWell;
	TellSummary(isWell, how, isHeadless ? "" : folder + "/pictures");
	return isWell && how != WalkEnd::Interrupted ? 0 : 1;
}

int PlayAtWindow(const Options& inOptions)
{
	const std::string folder = engine::Storage::Folder();
	const Arguments player = TellPlayer(inOptions); // exits if an option is invalid
	std::unique_ptr<service::FolderLock> account;
	try
	{
		account = TakeAccount(folder);
		if (account != nullptr)
		{
			// The backend of a game that was killed may still be shutting down.
			TakeAccount(folder + "/backend");
		}
	}
	catch (const service::StorageError& error)
	{
		std::fprintf(stderr, "The account cannot be stored: %s\n", error.what());
		return 1;
	}
	if (account == nullptr)
	{
		std::fprintf(stderr, "The game is already running with the account in %s. --player starts it with another\n",
		             folder.c_str());
		return 1;
	}
	Terminal::KeepLogIn(folder + "/log.txt");
	LocalServices service(folder, std::to_string(inOptions.Speed()));
	if (!service.HasStarted())
	{
		return 1;
	}
	const int status = service.Play(player);
	service.End();
	if (status != 0 && status != Terminal::ERROR_SHOWN)
	{
		Terminal::Tell("The game has ended with an error: see the log");
	}
	return status;
}

} // namespace

int RunLocalGame(const Options& inOptions)
{
	if (inOptions.Has("service"))
	{
		return RunClient(inOptions);
	}
	if (inOptions.Has("screenshot"))
	{
		return RunMatchOfEight(inOptions);
	}
	inOptions.RejectUnknownOptions({"headless", "speed", "player", "whole", "width", "height", "diary", "flashes"});
	engine::Storage::SetFolder(inOptions.Text("player", engine::Storage::Folder()));
	MakeKeys();
	const bool isWatched = !engine::Window::DisplayName().empty() && !inOptions.Has("headless");
	return isWatched ? PlayAtWindow(inOptions) : RunScriptedPlaythrough(inOptions);
}
