#include "apps/heist/ChildProcess.h"

#include "apps/heist/LockstepClock.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <csignal>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

ChildProcess::ChildProcess(const std::vector<std::string>& inArguments) : m_Place(LockstepClock::TakePlace())
{
	std::vector<char*> arguments{const_cast<char*>("heist")};
	for (const std::string& argument : inArguments)
	{
		arguments.push_back(const_cast<char*>(argument.c_str()));
	}
	arguments.push_back(nullptr);
	// Block SIGTERM during the fork. Otherwise the child could catch it with this program's handler and forget it in
	// execv.
	sigset_t end;
	sigset_t before;
	sigemptyset(&end);
	sigaddset(&end, SIGTERM);
	sigprocmask(SIG_BLOCK, &end, &before);
	m_Process = fork();
	if (m_Process == 0)
	{
		std::signal(SIGTERM, SIG_DFL);
	}
	sigprocmask(SIG_SETMASK, &before, nullptr);
	if (m_Process < 0)
	{
		throw std::runtime_error("can't start another process");
	}
	if (m_Process == 0)
	{
		prctl(PR_SET_PDEATHSIG, SIGTERM);
		// Control-C in the terminal must reach only the parent, which stops its children in order: servers still have
		// to unregister.
		setpgid(0, 0);
		LockstepClock::Hand(m_Place);
		execv("/proc/self/exe", arguments.data());
		_exit(127);
	}
}

ChildProcess::ChildProcess(ChildProcess&& inOther) noexcept
    : m_Process(std::exchange(inOther.m_Process, 0)), m_Place(std::exchange(inOther.m_Place, LockstepClock::NO_PLACE)),
      m_Status(std::exchange(inOther.m_Status, 0))
{
}

ChildProcess& ChildProcess::operator=(ChildProcess&& inOther) noexcept
{
	std::swap(m_Process, inOther.m_Process);
	std::swap(m_Place, inOther.m_Place);
	std::swap(m_IsAskedToEnd, inOther.m_IsAskedToEnd);
	std::swap(m_Status, inOther.m_Status);
	return *this;
}

ChildProcess::~ChildProcess()
{
	if (m_Process != 0)
	{
		Stop();
	}
}

std::optional<int> ChildProcess::Status()
{
	int status = 0;
	if (!m_Status && waitpid(m_Process, &status, WNOHANG) == m_Process)
	{
		// A process stopped before it had a signal handler counts as a clean exit.
		const bool hasObeyed = m_IsAskedToEnd && WIFSIGNALED(status) && WTERMSIG(status) == SIGTERM;
		m_Status = WIFEXITED(status) ? WEXITSTATUS(status) : hasObeyed ? 0 : -1;
		LockstepClock::GiveBack(std::exchange(m_Place, LockstepClock::NO_PLACE));
	}
	return m_Status;
}

int ChildProcess::Stop()
{
	if (!Status())
	{
		constexpr int PATIENCE = 6000; // times 10 ms: a minute, for busy machines
		m_IsAskedToEnd = true;
		kill(m_Process, SIGTERM);
		for (int i = 0; i < PATIENCE && !Status(); ++i)
		{
			usleep(10'000);
		}
	}
	if (!Status())
	{
		kill(m_Process, SIGKILL);
		waitpid(m_Process, nullptr, 0);
		m_Status = -1;
		LockstepClock::GiveBack(std::exchange(m_Place, LockstepClock::NO_PLACE));
	}
	return *m_Status;
}

SupervisedProcess::SupervisedProcess(std::vector<std::string> inArguments)
    : m_Arguments(std::move(inArguments)), m_Process(m_Arguments), m_Start(engine::Time::Real())
{
}

void SupervisedProcess::Keep()
{
	constexpr double SECONDS_BETWEEN_STARTS = 2.0; // in case the process exits immediately
	const double now = engine::Time::Real();
	if (m_Process.HasEnded() && now - m_Start > SECONDS_BETWEEN_STARTS)
	{
		Judge(*m_Process.Status());
		m_Process = ChildProcess(m_Arguments);
		m_Start = now;
	}
}

bool SupervisedProcess::End()
{
	Judge(m_Process.Stop());
	return !m_HasFailed;
}

void SupervisedProcess::Judge(int inStatus)
{
	if (inStatus != 0)
	{
		m_HasFailed = true;
		engine::Log::Error("A process has ended with status " + std::to_string(inStatus) + ": " + m_Arguments.front());
	}
}
