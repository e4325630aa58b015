#pragma once

#include "tests/support/Programs.h"

#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <string>

struct Outcome
{
	int Status = -1;
	std::string Output;
};

// Only ends a program that hangs.
constexpr int MAX_RUN_SECONDS = 300;

// Runs a command of the shell to its end. Returns its exit status, -1 after a crash, and its output. The command and
// the processes that it has started are asked to end after so many seconds, or if the test is killed.
inline Outcome RunCommand(const std::string& inCommand, int inMaxSeconds)
{
	const std::string command = EndingWithTest("timeout " + std::to_string(inMaxSeconds) + " " + inCommand + " 2>&1");
	std::FILE* output = popen(command.c_str(), "r");
	Outcome outcome;
	for (char text[1024]; std::fgets(text, sizeof(text), output) != nullptr;)
	{
		outcome.Output += text;
	}
	const int status = pclose(output);
	outcome.Status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
	return outcome;
}

// Runs the program. A shell reads the options, and the environment as "NAME=value NAME=value".
inline Outcome RunHeist(const std::string& inOptions, int inMaxSeconds = MAX_RUN_SECONDS,
                        const std::string& inEnvironment = "",
                        const std::filesystem::path& inProgram = ProgramFolder() / "heist")
{
	return RunCommand("env " + inEnvironment + " " + Quoted(inProgram) + " " + inOptions, inMaxSeconds);
}

// The same with the program for developers.
inline Outcome RunHeistDev(const std::string& inOptions, int inMaxSeconds = MAX_RUN_SECONDS,
                           const std::string& inEnvironment = "")
{
	return RunHeist(inOptions, inMaxSeconds, inEnvironment, ProgramFolder() / "heist-dev");
}
