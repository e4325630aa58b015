#pragma once

#include <csignal>

#include <sys/resource.h>

// While it lives no file of this process, or of another one, gets longer than that, as if the disk were full.
class FullDisk
{
public:
	explicit FullDisk(rlim_t inLongestFile, int inProcess = 0) : m_Process(inProcess)
	{
		std::signal(SIGXFSZ, SIG_IGN); // or the write would end the process instead of failing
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
