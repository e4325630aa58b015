#pragma once

#include "apps/heist/ChildProcess.h"

#include <limits>
#include <memory>
#include <string>
#include <vector>

class Options;

namespace service
{
class FolderLock;
}

// Local backend with two game servers: one for the current match, one for the next.
class LocalServices
{
public:
	LocalServices(const std::string& inFolder, const std::string& inSpeed);

	// False if the backend could not start. It has printed the reason.
	bool HasStarted() const { return m_HasStarted; }

	// Runs a client until it exits, or for this many seconds of real time, and restarts servers meanwhile. Returns the
	// client's exit status.
	int Play(std::vector<std::string> inOptions, double inSeconds = std::numeric_limits<double>::infinity());

	// Stops the servers first, because they unregister from the backend. Returns whether no process failed.
	bool End();

	// Returns the client's options for the storage folder and the size of the window.
	static std::vector<std::string> ClientOptions(const Options& inOptions);
	// Locks the folder of an account. Returns nullptr if another process still uses it after 5 s, which a game that has
	// just been closed may need to exit.
	static std::unique_ptr<service::FolderLock> LockAccount(const std::string& inFolder);

private:
	std::string Address() const { return "http://127.0.0.1:" + m_Port; }

	std::string m_Port;
	std::string m_Speed;
	SupervisedProcess m_Backend;
	std::vector<SupervisedProcess> m_Servers;
	bool m_HasStarted = false;
};
