#pragma once

#include <stdexcept>
#include <string>

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

// Virtual X display for this test alone, without a window manager. Windows, mouse and keys work as on a real one.
class VirtualDisplay
{
public:
	explicit VirtualDisplay(const char* inScreen = "1280x720x24")
	{
		int lines[2];
		if (pipe(lines) != 0)
		{
			throw std::runtime_error("no pipe to the display");
		}
		m_Server = fork();
		if (m_Server == 0)
		{
			close(lines[0]);
			prctl(PR_SET_PDEATHSIG, SIGTERM); // otherwise it would outlive a crashed test
			const std::string line = std::to_string(lines[1]);
			execlp("Xvfb", "Xvfb", "-displayfd", line.c_str(), "-screen", "0", inScreen, "-nolisten", "tcp", nullptr);
			_exit(127);
		}
		close(lines[1]);
		// Xvfb writes its display number once it accepts connections, and nothing if it could not start.
		for (char sign = 0; read(lines[0], &sign, 1) == 1 && sign != '\n';)
		{
			m_Name += sign;
		}
		close(lines[0]);
		if (m_Name.size() < 2)
		{
			Stop();
			throw std::runtime_error("Xvfb did not start");
		}
	}
	~VirtualDisplay() { Stop(); }
	VirtualDisplay(const VirtualDisplay&) = delete;
	VirtualDisplay& operator=(const VirtualDisplay&) = delete;

	// The value for DISPLAY.
	const std::string& Name() const { return m_Name; }

private:
	void Stop()
	{
		kill(m_Server, SIGTERM);
		waitpid(m_Server, nullptr, 0);
	}

	std::string m_Name = ":";
	pid_t m_Server = 0;
};
