#include "tests/support/BackendProcess.h"

#include "tests/support/Programs.h"
#include "tests/support/TestBackend.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

BackendProcess::BackendProcess(const std::string& inFolder, std::vector<std::string> inMore)
{
	const std::string program = (ProgramFolder() / "heist").string();
	std::vector<std::string> words = {program, "--backend", "--data", inFolder, "--port", "0"};
	words.insert(words.end(), inMore.begin(), inMore.end());
	std::vector<char*> arguments;
	for (std::string& word : words)
	{
		arguments.push_back(word.data());
	}
	arguments.push_back(nullptr);
	int output[2];
	if (pipe(output) != 0)
	{
		return;
	}
	m_Process = fork();
	if (m_Process == 0)
	{
		prctl(PR_SET_PDEATHSIG, SIGKILL);
		// Neither the closed output pipe nor a disk filled by a test may end the backend.
		std::signal(SIGPIPE, SIG_IGN);
		std::signal(SIGXFSZ, SIG_IGN);
		dup2(output[1], STDOUT_FILENO);
		close(output[0]);
		close(output[1]);
		setenv("HEIST_MATCHMAKING_KEY", TestBackend::MATCHMAKING_KEY, 1);
		setenv("HEIST_TITLE_SECRET_KEY", TestBackend::TITLE_KEY, 1);
		execv(program.c_str(), arguments.data());
		_exit(127);
	}
	close(output[1]);
	std::FILE* lines = fdopen(output[0], "r");
	char line[256];
	// Reads up to the last line of the startup, because writing into a closed pipe could end the backend.
	const bool isPortGiven = std::find(inMore.begin(), inMore.end(), "--port") != inMore.end();
	const char* const last = isPortGiven ? "Serves at port " : "port ";
	while (m_Port == 0 && std::fgets(line, sizeof(line), lines) != nullptr)
	{
		const char* const told = std::strstr(line, last);
		if (told != nullptr && (isPortGiven || told == line))
		{
			m_Port = std::atoi(told + std::strlen(last));
		}
	}
	std::fclose(lines);
}

BackendProcess::~BackendProcess()
{
	Kill();
}

void BackendProcess::Wait(int inFlags)
{
	int status = 0;
	if (m_Process > 0 && waitpid(m_Process, &status, inFlags) == m_Process)
	{
		m_Process = 0;
		m_Status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
	}
}

bool BackendProcess::IsRunning()
{
	Wait(WNOHANG);
	return m_Process > 0;
}

void BackendProcess::Kill()
{
	if (m_Process > 0)
	{
		kill(m_Process, SIGKILL);
		Wait(0);
	}
}

int BackendProcess::Stop()
{
	if (m_Process > 0)
	{
		kill(m_Process, SIGTERM);
		Wait(0);
	}
	return m_Status;
}
