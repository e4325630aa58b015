#include "apps/heist/LocalServices.h"

#include "apps/heist/Options.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Application.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/render/Window.h"
#include "service/storage/Database.h"

#include <arpa/inet.h>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <random>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace
{

// Returns a free TCP port of the loopback interface.
int FindFreePort()
{
	const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
	sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
	socklen_t size = sizeof(address);
	bind(socket, reinterpret_cast<sockaddr*>(&address), size);
	getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
	close(socket);
	return ntohs(address.sin_port);
}

// Sets random keys that only the processes of this run share.
void MakeKeys()
{
	for (const char* name : {"HEIST_MATCHMAKING_KEY", "HEIST_TITLE_SECRET_KEY"})
	{
		std::random_device chance;
		std::string key;
		for (int i = 0; i < 8; ++i)
		{
			char part[16];
			std::snprintf(part, sizeof(part), "%08x", chance());
			key += part;
		}
		setenv(name, key.c_str(), 1);
	}
}

// Blocks until a server accepts connections on the port, inHasEnded returns true, or some seconds have passed.
void WaitForPort(const std::string& inPort, const std::function<bool()>& inHasEnded)
{
	constexpr int PATIENCE = 1000;
	const sockaddr_in address{
	    AF_INET, htons(static_cast<std::uint16_t>(std::stoi(inPort))), {htonl(INADDR_LOOPBACK)}, {}};
	bool isServed = false;
	for (int i = 0; i < PATIENCE && !isServed && !inHasEnded() && !engine::Application::IsQuitting(); ++i)
	{
		const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
		isServed = connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
		close(socket);
		std::this_thread::sleep_for(std::chrono::milliseconds(isServed ? 0 : 10));
	}
}

SupervisedProcess StartBackend(const std::string& inPort, const std::string& inFolder)
{
	MakeKeys();
	return SupervisedProcess({"--backend", "--port", inPort, "--data", inFolder + "/backend"});
}

} // namespace

LocalServices::LocalServices(const std::string& inFolder, const std::string& inSpeed)
    : m_Port(std::to_string(FindFreePort())), m_Speed(inSpeed), m_Backend(StartBackend(m_Port, inFolder))
{
	WaitForPort(m_Port, [this] { return m_Backend.HasEnded(); });
	m_HasStarted = !m_Backend.HasEnded();
	if (!m_HasStarted)
	{
		Terminal::Tell("The game cannot start without its backend");
		return;
	}
	for (const char* name : {"server1", "server2"})
	{
		m_Servers.emplace_back(std::vector<std::string>{"--server", "--service", Address(), "--port", "0", "--name",
		                                                name, "--speed", inSpeed, "--data", inFolder + "/" + name});
	}
}

int LocalServices::Play(std::vector<std::string> inOptions, double inSeconds)
{
	inOptions.insert(inOptions.begin(), {"--client", "--service", Address(), "--speed", m_Speed});
	ChildProcess client(inOptions);
	const double end = engine::Time::Real() + inSeconds;
	while (!client.HasEnded() && !engine::Application::IsQuitting() && engine::Time::Real() < end)
	{
		m_Backend.Keep();
		for (SupervisedProcess& server : m_Servers)
		{
			server.Keep();
		}
		std::this_thread::sleep_for(std::chrono::milliseconds(20));
	}
	return client.Stop();
}

bool LocalServices::End()
{
	bool isWell = true;
	for (SupervisedProcess& server : m_Servers)
	{
		isWell = server.End() && isWell;
	}
	return m_Backend.End() && isWell;
}

std::vector<std::string> LocalServices::ClientOptions(const Options& inOptions)
{
	std::vector<std::string> options = {"--player", engine::Storage::Folder()};
	if (inOptions.HasSize())
	{
		const engine::WindowOptions window = inOptions.Window();
		options.insert(options.end(),
		               {"--width", std::to_string(window.Width), "--height", std::to_string(window.Height)});
	}
	return options;
}

std::unique_ptr<service::FolderLock> LocalServices::LockAccount(const std::string& inFolder)
{
	constexpr double PATIENCE = 5.0;
	const double end = engine::Time::Real() + PATIENCE;
	std::error_code error;
	std::filesystem::create_directories(inFolder, error);
	while (true)
	{
		try
		{
			return std::make_unique<service::FolderLock>(inFolder);
		}
		catch (const service::FolderTaken&)
		{
			if (engine::Time::Real() > end || engine::Application::IsQuitting())
			{
				return nullptr;
			}
		}
		std::this_thread::sleep_for(std::chrono::milliseconds(50));
	}
}
