#include "apps/heist/ChildProcess.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Transport.h"

#include <algorithm>
#include <arpa/inet.h>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace
{

constexpr const char* PLAYERS[] = {"Anna", "Boris", "Carla", "David", "Elena", "Felix", "Greta", "Henry"};
// Without a window one of them goes away in the first round, and comes back.
constexpr std::size_t LEAVER = 5;
constexpr const char* SECONDS_UNTIL_LEAVING = "60";

// Game time that a match without a window may take, and that its players may take to leave it.
constexpr double MATCH_SECONDS = 700.0;
constexpr double LEAVING_SECONDS = 30.0;
// For starting and ending processes.
constexpr double SPARE_SECONDS = 2.0;

bool HasEnded(ChildProcess& inProcess)
{
	return inProcess.Status().has_value();
}

bool HasFailed(ChildProcess& inProcess)
{
	return inProcess.Status().value_or(0) != 0;
}

// False when it took too many seconds, or somebody wants to stop.
template <class Condition>
bool WaitUntil(Condition inCondition, double inSeconds)
{
	const double end = engine::Time::Real() + inSeconds;
	while (!inCondition())
	{
		if (engine::Time::Real() > end || engine::Application::IsQuitting())
		{
			return false;
		}
		std::this_thread::sleep_for(std::chrono::milliseconds(20));
	}
	return true;
}

// For somebody who serves web requests on this machine alone.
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

// The processes of one match.
class LocalMatch
{
public:
	explicit LocalMatch(const Options& inOptions)
	    : m_Options(inOptions), m_IsHeadless(inOptions.Has("headless")), m_Server(StartServer())
	{
		for (const char* name : PLAYERS)
		{
			m_Clients.push_back(StartPlayer(name));
		}
	}

	// The server has ended after the last player, somebody dropped out, or the player closed the window.
	bool IsOver()
	{
		BringLeaverBack();
		return HasEnded(m_Server) || std::any_of(m_Clients.begin(), m_Clients.end(), HasFailed) ||
		       (!m_IsHeadless && HasEnded(m_Clients.front()));
	}

	// True when all went well, for everybody.
	bool End(double inSeconds)
	{
		// Everybody notices that, and leaves by himself.
		bool isWell = m_Server.Stop() == 0 &&
		              WaitUntil([&] { return std::all_of(m_Clients.begin(), m_Clients.end(), HasEnded); }, inSeconds);
		for (ChildProcess& client : m_Clients)
		{
			isWell = client.Stop() == 0 && isWell;
		}
		return isWell;
	}

private:
	using Arguments = std::vector<std::string>;

	ChildProcess Start(Arguments inArguments) const
	{
		inArguments.insert(inArguments.end(),
		                   {"--port", std::to_string(m_Options.Port()), "--speed", std::to_string(m_Options.Speed())});
		return ChildProcess(inArguments);
	}

	ChildProcess StartServer() const
	{
		return m_Options.Has("seed") ? Start({"--server", "--seed", m_Options.Text("seed")}) : Start({"--server"});
	}

	ChildProcess StartPlayer(const std::string& inName) const
	{
		// The sides take turns, and on each of them everybody plays another character.
		const std::size_t place = m_Clients.size() % std::size(PLAYERS);
		Arguments arguments = {"--client",
		                       "--name",
		                       inName,
		                       "--player",
		                       engine::Storage::Folder() + "/players/" + inName,
		                       "--choice",
		                       std::to_string(place / 2)};
		if (m_IsHeadless || !m_Clients.empty())
		{
			arguments.emplace_back("--headless");
		}
		else if (m_Options.Has("screenshot"))
		{
			arguments.insert(arguments.end(), {"--screenshot", m_Options.Text("screenshot")});
			if (m_Options.Has("at"))
			{
				arguments.insert(arguments.end(), {"--at", m_Options.Text("at")});
			}
		}
		if (m_IsHeadless && m_Clients.size() == LEAVER)
		{
			arguments.insert(arguments.end(), {"--leave", SECONDS_UNTIL_LEAVING});
		}
		return Start(std::move(arguments));
	}

	void BringLeaverBack()
	{
		if (m_IsHeadless && m_Clients.size() == std::size(PLAYERS) && HasEnded(m_Clients[LEAVER]))
		{
			m_Clients.push_back(StartPlayer(PLAYERS[LEAVER]));
		}
	}

	const Options& m_Options;
	bool m_IsHeadless;
	ChildProcess m_Server;
	std::vector<ChildProcess> m_Clients;
};

// A process that has to be there all the time.
class KeptProcess
{
public:
	explicit KeptProcess(std::vector<std::string> inArguments)
	    : m_Arguments(std::move(inArguments)), m_Process(m_Arguments)
	{
	}

	// Another one takes the place of one that has ended.
	void Keep()
	{
		constexpr double SECONDS_BETWEEN_STARTS = 2.0; // for one that ends at once
		const double now = engine::Time::Real();
		if (HasEnded(m_Process) && now - m_Start > SECONDS_BETWEEN_STARTS)
		{
			m_Process = ChildProcess(m_Arguments);
			m_Start = now;
		}
	}

private:
	std::vector<std::string> m_Arguments;
	ChildProcess m_Process;
	double m_Start = engine::Time::Real();
};

// The processes of this run know each other by fresh keys; nobody else does.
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

// The player at this machine, with a backend of his own and two servers: one for his match, one for the next.
int PlayWithOwnService(const Options& inOptions)
{
	MakeKeys();
	const std::string folder = engine::Storage::Folder();
	const std::string port = std::to_string(FindFreePort());
	const std::string service = "http://127.0.0.1:" + port;
	// Nobody waits for a player without hands.
	const bool isWatched = std::getenv("DISPLAY") != nullptr || std::getenv("WAYLAND_DISPLAY") != nullptr;
	const std::string speed = std::to_string(isWatched || inOptions.Has("speed") ? inOptions.Speed() : 4.0);
	KeptProcess backend({"--backend", "--port", port, "--data", folder + "/backend"});
	std::vector<KeptProcess> servers;
	for (int i = 0; i < 2; ++i)
	{
		servers.emplace_back(
		    std::vector<std::string>{"--server", "--service", service, "--port", "0", "--speed", speed});
	}
	ChildProcess client({"--client", "--service", service, "--player", folder, "--speed", speed, "--lesson"});
	while (!HasEnded(client) && !engine::Application::IsQuitting())
	{
		backend.Keep();
		for (KeptProcess& server : servers)
		{
			server.Keep();
		}
		std::this_thread::sleep_for(std::chrono::milliseconds(100));
	}
	return client.Stop();
}

} // namespace

int PlayOnThisMachine(const Options& inOptions)
{
	if (inOptions.Has("service"))
	{
		return RunClient(inOptions);
	}
	inOptions.RefuseOthers({"headless", "speed", "port", "seed", "screenshot", "at"});
	if (!inOptions.Has("headless") && !inOptions.Has("screenshot"))
	{
		return PlayWithOwnService(inOptions);
	}
	constexpr double FOREVER = 1e9;
	const double speed = inOptions.Speed();
	const engine::EndPoint server{0, static_cast<std::uint16_t>(inOptions.Port()), {}};
	if (engine::Transport::Open(server, 1, true) == nullptr)
	{
		// These players would join the match that is there, and take the places of their namesakes.
		return 1;
	}
	LocalMatch match(inOptions);
	WaitUntil([&] { return match.IsOver(); },
	          inOptions.Has("headless") ? MATCH_SECONDS / speed + SPARE_SECONDS : FOREVER);
	const bool isWell = match.End(LEAVING_SECONDS / speed + SPARE_SECONDS);
	return isWell || engine::Application::IsQuitting() ? 0 : 1;
}
