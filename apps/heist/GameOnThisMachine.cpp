#include "apps/heist/ChildProcess.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "game/net/NetworkSetUp.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace
{

constexpr const char* PLAYERS[] = {"Anna", "Boris", "Carla", "David", "Elena", "Felix", "Greta", "Henry"};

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

} // namespace

int PlayOnThisMachine(const Options& inOptions)
{
	inOptions.RefuseOthers({"headless", "speed", "port", "screenshot", "at"});
	const bool isHeadless = inOptions.Has("headless");
	const double speed = inOptions.Number("speed", 1.0);
	const std::vector<std::string> common = {"--port", inOptions.Text("port", std::to_string(DEBUG_START_PORT)),
	                                         "--speed", inOptions.Text("speed", "1")};
	const auto start = [&](std::vector<std::string> inArguments) {
		inArguments.insert(inArguments.end(), common.begin(), common.end());
		return ChildProcess(inArguments);
	};

	ChildProcess server = start({"--server"});
	std::vector<ChildProcess> clients;
	for (const std::string name : PLAYERS)
	{
		std::vector<std::string> arguments = {"--client", "--name", name, "--player",
		                                      engine::Storage::Folder() + "/players/" + name};
		// The sides take turns, and on each of them everybody plays another character.
		arguments.insert(arguments.end(), {"--choice", std::to_string(clients.size() / 2)});
		if (isHeadless || !clients.empty())
		{
			arguments.emplace_back("--headless");
		}
		else if (inOptions.Has("screenshot"))
		{
			arguments.insert(arguments.end(),
			                 {"--screenshot", inOptions.Text("screenshot"), "--at", inOptions.Text("at", "60")});
		}
		clients.push_back(start(std::move(arguments)));
	}

	// The match ends, somebody drops out, or the player closes the window.
	const auto isOver = [&] {
		return HasEnded(server) || std::any_of(clients.begin(), clients.end(), HasFailed) || HasEnded(clients.front());
	};
	constexpr double FOREVER = 1e9;
	WaitUntil(isOver, isHeadless ? MATCH_SECONDS / speed + SPARE_SECONDS : FOREVER);
	bool isWell = server.Stop() == 0;
	// Everybody notices that, and leaves by himself.
	const auto haveAllLeft = [&] { return std::all_of(clients.begin(), clients.end(), HasEnded); };
	isWell = WaitUntil(haveAllLeft, LEAVING_SECONDS / speed + SPARE_SECONDS) && isWell;
	for (ChildProcess& client : clients)
	{
		isWell = client.Stop() == 0 && isWell;
	}
	return isWell || engine::Application::IsQuitting() ? 0 : 1;
}
