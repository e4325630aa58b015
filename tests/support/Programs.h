#pragma once

#include <filesystem>
#include <string>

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
