#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

// Sound server for this test alone, used for all sound from now on. Its devices write into pipes; the first one is the
// default.
class VirtualSoundServer
{
public:
	static bool IsInstalled() { return std::system("command -v pulseaudio >/dev/null") == 0; }

	VirtualSoundServer(const std::filesystem::path& inFolder, const std::vector<std::string>& inDevices)
	{
		const std::string folder = inFolder;
		// If the test crashes, the server exits once it is idle.
		std::string command = "HOME='" + folder + "' XDG_RUNTIME_DIR='" + folder +
		                      "' exec pulseaudio -n --daemonize=no --exit-idle-time=20 --log-level=error"
		                      " --disable-shm=yes --realtime=no --high-priority=no";
		const auto load = [&](const std::string& inModule) { command += " --load='module-" + inModule + "'"; };
		for (const std::string& device : inDevices)
		{
			load("pipe-sink use_system_clock_for_timing=yes sink_name=" + device + " file=" + folder + "/" + device);
		}
		load("native-protocol-unix auth-anonymous=1 socket=" + folder + "/server");
		setenv("PULSE_SERVER", ("unix:" + folder + "/server").c_str(), 1);
		m_Server = fork();
		if (m_Server == 0)
		{
			execl("/bin/sh", "sh", "-c", command.c_str(), nullptr);
			_exit(127);
		}
		for (int i = 0; !Tell("info >/dev/null 2>&1"); ++i)
		{
			if (i == 100)
			{
				Stop();
				throw std::runtime_error("PulseAudio did not start");
			}
			std::this_thread::sleep_for(std::chrono::milliseconds(100));
		}
		for (const std::string& device : inDevices)
		{
			m_Devices[device] = open((folder + "/" + device).c_str(), O_RDONLY | O_NONBLOCK);
		}
	}
	~VirtualSoundServer()
	{
		Stop();
		for (const auto& [name, pipe] : m_Devices)
		{
			close(pipe);
		}
	}
	VirtualSoundServer(const VirtualSoundServer&) = delete;
	VirtualSoundServer& operator=(const VirtualSoundServer&) = delete;

	// Changes the default device, as players do in the desktop's settings, and the desktop itself when it finds a new
	// device.
	void ChooseDevice(const std::string& inDevice) const { Tell("set-default-sink " + inDevice); }

	// Waits some seconds for that.
	bool IsHeardOnlyFrom(const std::string& inDevice) const
	{
		for (int i = 0; i < 100; ++i)
		{
			std::this_thread::sleep_for(std::chrono::milliseconds(100));
			const bool isRight = std::all_of(m_Devices.begin(), m_Devices.end(), [&](const auto& inEach) {
				return HasSounded(inEach.second) == (inEach.first == inDevice);
			});
			if (isRight)
			{
				return true;
			}
		}
		return false;
	}

private:
	static bool Tell(const std::string& inCommand) { return std::system(("pactl " + inCommand).c_str()) == 0; }

	void Stop() const
	{
		kill(m_Server, SIGTERM);
		waitpid(m_Server, nullptr, 0);
	}

	// Whether there was any sound since the last call.
	static bool HasSounded(int inPipe)
	{
		bool hasSounded = false;
		std::array<char, 65536> sound{};
		for (ssize_t size = 0; (size = read(inPipe, sound.data(), sound.size())) > 0;)
		{
			hasSounded |= std::any_of(sound.begin(), sound.begin() + size, [](char inByte) { return inByte != 0; });
		}
		return hasSounded;
	}

	pid_t m_Server = 0;
	std::map<std::string, int> m_Devices;
};
