#pragma once

#include <csignal>

#include <sys/resource.h>

// Limits the file size of a process while it exists, to simulate a full disk. Unlike on a full disk, writes fail with
// EFBIG, and small new files still succeed.
class FullDisk
{
public:
	explicit FullDisk(rlim_t inLongestFile, int inProcess = 0) : m_Process(inProcess)
	{
		std::signal(SIGXFSZ, SIG_IGN); // otherwise the signal would end the process
		prlimit(m_Process, RLIMIT_FSIZE, nullptr, &m_Before);
		const rlimit limit{inLongestFile, m_Before.rlim_max};
		prlimit(m_Process, RLIMIT_FSIZE, &limit, nullptr);
	}
	~FullDisk() { prlimit(m_Process, RLIMIT_FSIZE, &m_Before, nullptr); }
	FullDisk(const FullDisk&) = delete;

private:
	int m_Process;
	rlimit m_Before{};
};
