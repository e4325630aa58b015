#include "apps/heist/Terminal.h"

#include "engine/core/Log.h"

#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace
{

// Environment variable with the terminal's descriptor, for child processes.
constexpr const char* TERMINAL_VARIABLE = "HEIST_TERMINAL";

int TerminalOutput()
{
	const char* output = std::getenv(TERMINAL_VARIABLE);
	return output != nullptr ? std::atoi(output) : -1;
}

} // namespace

void Terminal::KeepLogIn(const std::string& inFile)
{
	if (TerminalOutput() >= 0)
	{
		return;
	}
	const std::filesystem::path file = std::filesystem::absolute(inFile);
	std::error_code error;
	std::filesystem::create_directories(file.parent_path(), error);
	std::filesystem::rename(file, file.parent_path() / ("old-" + file.filename().string()), error);
	const int log = open(file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
	if (log < 0)
	{
		engine::Log::Warning("The log cannot be written to " + file.string());
		return;
	}
	std::fflush(nullptr);
	const int terminal = dup(STDOUT_FILENO);
	dup2(log, STDOUT_FILENO);
	dup2(log, STDERR_FILENO);
	close(log);
	setenv(TERMINAL_VARIABLE, std::to_string(terminal).c_str(), 1);
	Tell("The log is in " + file.string());
}

void Terminal::Tell(const std::string& inText)
{
	engine::Log::Information(inText);
	Show(inText);
}

void Terminal::ShowError(const std::string& inText)
{
	engine::Log::Error(inText);
	Show(inText);
}

void Terminal::Show(const std::string& inText)
{
	if (const int terminal = TerminalOutput(); terminal >= 0)
	{
		const std::string line = inText + '\n';
		// The terminal may have been closed.
		const ssize_t written = write(terminal, line.data(), line.size());
		static_cast<void>(written);
	}
}

bool Terminal::IsWatched()
{
	return isatty(STDOUT_FILENO) != 0;
}
