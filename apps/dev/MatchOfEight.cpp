#include "apps/dev/Roles.h"
#include "apps/heist/ChildProcess.h"
#include "apps/heist/LockstepClock.h"
#include "apps/heist/Options.h"
#include "engine/core/Application.h"
#include "engine/core/Storage.h"
#include "engine/net/Transport.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <limits>
#include <thread>

namespace
{

constexpr const char* PLAYERS[] = {"Anna", "Boris", "Carla", "David", "Elena", "Felix", "Greta", "Henry"};
// In headless runs, this player leaves during the first round and rejoins.
constexpr std::size_t LEAVER = 5;
constexpr const char* SECONDS_UNTIL_LEAVING = "60";

// Client window for --moments. Each of the first players uses one of them and saves its screenshots to the folder.
struct Display
{
	const char* Folder;
	const char* Width;
	const char* Height;
	const char* Language;
	bool IsPhone = false;
};
constexpr Display DISPLAYS[] = {
    {"desktop-English", "1280", "720", "English"},     {"phone-English", "1600", "720", "English", true},
    {"tablet-English", "960", "720", "English"},       {"desktop-Russian", "1280", "720", "Russian"},
    {"phone-Russian", "1600", "720", "Russian", true}, {"tablet-Russian", "960", "720", "Russian"},
};

// Game time limits of a headless match: for the match itself, and for its players to leave it.
constexpr double MATCH_SECONDS = 700.0;
constexpr double LEAVING_SECONDS = 60.0;

bool HasFailed(ChildProcess& inProcess)
{
	return inProcess.Status().value_or(0) != 0;
}

// Returns false after inSeconds of game time, or if the user wants to quit.
template <class Condition>
bool WaitUntil(Condition inCondition, double inSeconds)
{
	const double end = LockstepClock::Seconds() + inSeconds;
	while (!inCondition())
	{
		if (LockstepClock::Seconds() > end || engine::Application::IsQuitting())
		{
			return false;
		}
		std::this_thread::sleep_for(std::chrono::milliseconds(20));
	}
	return true;
}

// The processes of one match: a server and its clients.
class LocalMatch
{
public:
	explicit LocalMatch(const Options& inOptions)
	    : m_Options(inOptions), m_IsHeadless(inOptions.Has("headless")),
	      m_HasLeaver(m_IsHeadless && !inOptions.Has("moments")), m_Server(StartServer())
	{
		for (const char* name : PLAYERS)
		{
			m_Clients.push_back(StartPlayer(name));
		}
	}

	// Whether the server has exited, a client has failed, or the player has closed the window.
	bool IsOver()
	{
		BringLeaverBack();
		return m_Server.HasEnded() || std::any_of(m_Clients.begin(), m_Clients.end(), HasFailed) ||
		       (!m_IsHeadless && m_Clients.front().HasEnded());
	}

	// Stops all processes. Returns whether none has failed.
	bool End()
	{
		// The clients notice the end of the server and exit by themselves.
		const auto haveAllLeft = [&] {
			return std::all_of(m_Clients.begin(), m_Clients.end(),
			                   [](ChildProcess& inClient) { return inClient.HasEnded(); });
		};
		bool isWell = m_Server.Stop() == 0 && WaitUntil(haveAllLeft, LEAVING_SECONDS);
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
		Arguments arguments = {"--server"};
		for (const char* option : {"seed", "map"})
		{
			if (m_Options.Has(option))
			{
				arguments.insert(arguments.end(), {std::string("--") + option, m_Options.Text(option)});
			}
		}
		return Start(std::move(arguments));
	}

	ChildProcess StartPlayer(const std::string& inName) const
	{
		// The sides are filled alternately. The players of a side choose different characters.
		const std::size_t place = m_Clients.size() % std::size(PLAYERS);
		Arguments arguments = {"--client",
		                       "--name",
		                       inName,
		                       "--player",
		                       m_Options.Text("moments", engine::Storage::Folder()) + "/players/" + inName,
		                       "--choice",
		                       std::to_string(place / 2)};
		if (m_Options.Has("quality"))
		{
			arguments.insert(arguments.end(), {"--quality", m_Options.Text("quality")});
		}
		if (m_IsHeadless && m_Options.Has("moments") && m_Clients.size() < std::size(DISPLAYS))
		{
			const Display& display = DISPLAYS[m_Clients.size()];
			arguments.insert(arguments.end(),
			                 {"--moments", m_Options.Text("moments") + "/" + display.Folder, "--width", display.Width,
			                  "--height", display.Height, "--language", display.Language});
			if (display.IsPhone)
			{
				arguments.emplace_back("--phone");
			}
		}
		else if (m_IsHeadless && m_Clients.empty() && (m_Options.Has("film") || m_Options.Has("flashes")))
		{
			// In lockstep, all other processes wait while this client renders.
			const std::string pictures = m_Options.Has("film") ? "film" : "flashes";
			arguments.insert(arguments.end(), {"--" + pictures, m_Options.Text(pictures)});
		}
		else if (m_IsHeadless || !m_Clients.empty())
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
		if (m_IsHeadless && m_Clients.empty())
		{
			arguments.emplace_back("--diary");
		}
		if (m_HasLeaver && m_Clients.size() == LEAVER)
		{
			arguments.insert(arguments.end(), {"--leave", SECONDS_UNTIL_LEAVING});
		}
		return Start(std::move(arguments));
	}

	void BringLeaverBack()
	{
		if (m_HasLeaver && m_Clients.size() == std::size(PLAYERS) && m_Clients[LEAVER].HasEnded())
		{
			m_Clients.push_back(StartPlayer(PLAYERS[LEAVER]));
		}
	}

	const Options& m_Options;
	bool m_IsHeadless;
	bool m_HasLeaver;
	ChildProcess m_Server;
	std::vector<ChildProcess> m_Clients;
};

} // namespace

int RunMatchOfEight(const Options& inOptions)
{
	inOptions.RejectUnknownOptions({"match", "headless", "speed", "port", "seed", "map", "screenshot", "at", "film",
	                                "flashes", "moments", "quality"});
	const engine::EndPoint server{0, static_cast<std::uint16_t>(inOptions.Port()), {}};
	if (engine::Transport::Open(server, 1, true) == nullptr)
	{
		// Another server uses the port. These clients would join it and take the slots of players with the same names.
		return 1;
	}
	if (inOptions.Has("headless"))
	{
		LockstepClock::Begin();
	}
	LocalMatch match(inOptions);
	WaitUntil([&] { return match.IsOver(); },
	          inOptions.Has("headless") ? MATCH_SECONDS : std::numeric_limits<double>::infinity());
	const bool isWell = match.End();
	if (engine::Application::IsQuitting())
	{
		// A player may stop at any time, but a headless match has failed if it is incomplete.
		return inOptions.Has("headless") ? 1 : 0;
	}
	return isWell ? 0 : 1;
}
