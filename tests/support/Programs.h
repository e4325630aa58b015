#pragma once

#include <filesystem>
#include <string>
#include <unistd.h>

// The folder of the running test program. The game's program lies there as well.
inline std::filesystem::path ProgramFolder()
{
	return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// As one word of a shell command: paths may contain spaces.
inline std::string Quoted(const std::string& inWord)
{
	std::string quoted = "'";
	for (const char letter : inWord)
	{
		quoted += letter == '\'' ? std::string("'\\''") : std::string(1, letter);
	}
	return quoted + "'";
}

// For popen: a simple command that gets SIGTERM if the test is killed. The thread that starts it must wait for it,
// because the signal is sent when that thread ends.
inline std::string EndingWithTest(const std::string& inCommand)
{
	// The test may have been killed before setpriv asked for the signal.
	const std::string isTestAlive = "[ $PPID = " + std::to_string(getpid()) + " ]";
	return "exec setpriv --pdeathsig TERM sh -c '" + isTestAlive + " && exec \"$@\"' sh " + inCommand;
}
