#pragma once

#include <optional>
#include <string>
#include <vector>

// Another process of this program. It writes into the same log, and ends with its parent.
class ChildProcess
{
public:
	explicit ChildProcess(const std::vector<std::string>& inArguments);
	ChildProcess(ChildProcess&& inOther) noexcept;
	// Ends the present one.
	ChildProcess& operator=(ChildProcess&& inOther) noexcept;
	~ChildProcess();

	// None while it runs; a process that crashed has status -1.
	std::optional<int> Status();
	bool HasEnded() { return Status().has_value(); }
	// Asks it to end, and waits for that.
	int Stop();

private:
	int m_Process = 0;
	int m_Place; // in the shared pace
	bool m_IsAskedToEnd = false;
	std::optional<int> m_Status;
};
