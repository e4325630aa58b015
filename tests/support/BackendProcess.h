#pragma once

#include <string>
#include <vector>

// Runs the real program as a backend, to send it requests over the network, or to kill it.
class BackendProcess
{
public:
	// Returns once the backend accepts requests, or has exited.
	explicit BackendProcess(const std::string& inFolder, std::vector<std::string> inMore = {});
	~BackendProcess();
	BackendProcess(const BackendProcess&) = delete;
	BackendProcess& operator=(const BackendProcess&) = delete;

	int Port() const { return m_Port; } // 0 if it could not start
	int Id() const { return m_Process; }
	bool IsRunning();
	void Kill(); // without a regular shutdown
	int Stop();  // returns the exit status

private:
	void Wait(int inFlags);

	int m_Process = 0;
	int m_Port = 0;
	int m_Status = -1;
};
