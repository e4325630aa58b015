#pragma once

#include <optional>
#include <string>
#include <vector>

// Child process that runs this program with other arguments. It writes to the same log and exits with its parent.
class ChildProcess
{
public:
	explicit ChildProcess(const std::vector<std::string>& inArguments);
	ChildProcess(ChildProcess&& inOther) noexcept;
	// Swaps the processes, so the previous one is stopped when inOther is destroyed.
	ChildProcess& operator=(ChildProcess&& inOther) noexcept;
	~ChildProcess();

	// Returns the exit status: std::nullopt while the process runs, -1 if it crashed.
	std::optional<int> Status();
	bool HasEnded() { return Status().has_value(); }
	// Sends SIGTERM and waits for the process to exit. Kills it after a minute. Returns the exit status.
	int Stop();

private:
	int m_Process = 0;
	int m_Place; // slot in the LockstepClock
	bool m_IsAskedToEnd = false;
	std::optional<int> m_Status;
};

// Supervised child process: it is restarted when it exits.
class SupervisedProcess
{
public:
	explicit SupervisedProcess(std::vector<std::string> inArguments);

	bool HasEnded() { return m_Process.HasEnded(); }
	// Restarts the process if it has ended. Call it regularly.
	void Keep();
	// Stops the process. Returns whether every run of it ended without an error.
	bool End();

private:
	void Judge(int inStatus);

	std::vector<std::string> m_Arguments;
	ChildProcess m_Process;
	double m_Start; // real time
	bool m_HasFailed = false;
};
