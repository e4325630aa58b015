#pragma once

#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <string>

struct Outcome
{
	int Status = -1;
	std::string Output;
};

// Runs heist (the executable beside the tests, or inProgram) until it exits. The options are parsed by the shell.
inline Outcome RunHeist(const std::string& inOptions, int inMostSeconds = 20, const std::string& inProgram = "")
{
	const std::string beside = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "heist";
	const std::string program = inProgram.empty() ? beside : inProgram;
	std::FILE* output =
	    popen(("timeout " + std::to_string(inMostSeconds) + " " + program + " " + inOptions + " 2>&1").c_str(), "r");
	Outcome outcome;
	for (char text[1024]; std::fgets(text, sizeof(text), output) != nullptr;)
	{
		outcome.Output += text;
	}
	outcome.Status = WEXITSTATUS(pclose(output));
	return outcome;
}
