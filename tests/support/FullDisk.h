#pragma once

#include <csignal>

#include <sys/resource.h>

// While it lives no file of this process gets longer than that, as if the disk were full.
class FullDisk
{
public:
	explicit FullDisk(rlim_t inLongestFile)
	{
		std::signal(SIGXFSZ, SIG_IGN); // or the write would end the process instead of failing
		getrlimit(RLIMIT_FSIZE, &m_Before);
		const rlimit limit{inLongestFile, m_Before.rlim_max};
		setrlimit(RLIMIT_FSIZE, &limit);
	}
	~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_Before); }
	FullDisk(const FullDisk&) = delete;

private:
	rlimit m_Before{};
};
