#pragma once

#include <string>
#include <vector>

// The real program as a backend, to be asked over the network, and to be killed.
class BackendProcess
{
public:
	// Returns once it serves, or has ended.
	explicit BackendProcess(const std::string& inFolder, std::vector<std::string> inMore = {});
	~BackendProcess();
	BackendProcess(const BackendProcess&) = delete;
	BackendProcess& operator=(const BackendProcess&) = delete;

	int Port() const { return m_Port; } // 0 when it did not come to serve
	int Id() const { return m_Process; }
	bool IsRunning();
	void Kill(); // without a word
	int Stop();  // its status

private:
	void Wait(int inFlags);

	int m_Process = 0;
	int m_Port = 0;
	int m_Status = -1;
};
