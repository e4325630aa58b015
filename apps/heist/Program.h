#pragma once

#include <span>

class Options;

// Role of a process, selected by its option.
struct Role
{
	const char* Option;
	int (*Run)(const Options&); // returns the exit status
	bool IsConnected = false;   // needs program and data of the same build
};

// Runs the role that the command line names, by default the last one. Returns the exit status.
int RunProgram(int inCount, char** inArguments, const char* inUsage, std::span<const Role> inRoles);
