#include "apps/heist/ChildProcess.h"
#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"

#include <chrono>
#include <thread>

int PlayOnThisMachine(const Options& inOptions)
{
	inOptions.RefuseOthers({"headless", "speed", "port"});
	const std::string port = inOptions.Text("port", std::to_string(DEFAULT_PORT));
	const std::string speed = inOptions.Text("speed", "1");
	std::vector<ChildProcess> processes;
	processes.push_back(ChildProcess({"--server", "--port", port, "--speed", speed}));
	for (const std::string name : {"Anna", "Boris"})
	{
		processes.push_back(ChildProcess({"--client", "--name", name, "--port", port, "--speed", speed, "--player",
		                                  engine::Storage::Folder() + "/players/" + name}));
	}

	// There is nothing to win yet, so it ends after a while, or when somebody drops out.
	double left = inOptions.Has("headless") ? 20.0 / inOptions.Number("speed", 1.0) : 1e9;
	bool isWell = true;
	for (; left > 0.0 && isWell && !engine::Application::IsQuitting(); left -= 0.05)
	{
		std::this_thread::sleep_for(std::chrono::milliseconds(50));
		for (ChildProcess& process : processes)
		{
			isWell = isWell && !process.Status();
		}
	}
	// The players leave before the server ends.
	while (!processes.empty())
	{
		isWell = processes.back().Stop() == 0 && isWell;
		processes.pop_back();
	}
	return isWell ? 0 : 1;
}
