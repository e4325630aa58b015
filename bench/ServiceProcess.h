#pragma once

#include "tests/support/BackendProcess.h"

#include <cstdlib>
#include <ctime>
#include <fstream>
#include <stdexcept>
#include <string>
#include <sys/resource.h>
#include <vector>

// CPU time and memory of a backend process.

inline double ProcessorSeconds(const BackendProcess& inBackend)
{
	clockid_t clock{};
	timespec time{};
	clock_getcpuclockid(inBackend.Id(), &clock);
	clock_gettime(clock, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

inline double ResidentMegabytes(const BackendProcess& inBackend)
{
	std::ifstream file("/proc/" + std::to_string(inBackend.Id()) + "/statm");
	double pages = 0.0;
	file >> pages >> pages;
	return pages * 4096.0 / 1e6;
}

// Returns the options of a backend with TLS. The CA certificate is `ca.pem` in the folder. Also raises this process's
// limit of open files to the maximum.
inline std::vector<std::string> SecureOptions(const std::string& inFolder)
{
	rlimit files{};
	getrlimit(RLIMIT_NOFILE, &files);
	files.rlim_cur = files.rlim_max;
	setrlimit(RLIMIT_NOFILE, &files);
	if (std::system(("tools/make-certificate localhost " + inFolder).c_str()) != 0)
	{
		throw std::runtime_error("there is no certificate: is this the folder of the sources?");
	}
	return {"--certificate", inFolder + "/certificate.pem", "--key", inFolder + "/key.pem"};
}
