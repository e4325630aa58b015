#include "game/server/host/MainContext.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "game/net/schema/BackendEvents.h"
#include "game/server/host/HostListeners.h"
#include "game/server/host/NetServerOperations.h"
#include "game/server/host/ProfilerServerHook.h"
#include "game/server/host/ServerPackages.h"
#include "game/server/host/ServerSettingsData.h"
#include "game/server/host/Signals.h"

#include "tests/support/Frames.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace
{

std::vector<std::string> g_Steps;

class NotingPackage final : public ContextPackage
{
public:
	void MapBindings(CommandBinder&, InjectionBinder&, MediationBinder&) override { Note("map"); }
	void PostBindings(CommandBinder&, InjectionBinder&, MediationBinder&) override { Note("post"); }
	void Launch(InjectionBinder&) override { Note("launch"); }

private:
	void Note(const std::string& inStep) { g_Steps.push_back(inStep + " " + Holder().Name()); }
};
const engine::Registration<NotingPackage> NOTING_PACKAGE_REGISTRATION("NotingPackage");

// Whether the server accepts the connection, and closes it.
bool IsAnswered(int inFamily, int inPort)
{
	const int visitor = socket(inFamily, SOCK_STREAM, 0);
	sockaddr_in address{AF_INET, htons(static_cast<std::uint16_t>(inPort)), {htonl(INADDR_LOOPBACK)}, {}};
	sockaddr_in6 address6{AF_INET6, htons(static_cast<std::uint16_t>(inPort)), 0, IN6ADDR_LOOPBACK_INIT, 0};
	const bool isIPv4 = inFamily == AF_INET;
	const auto* place = isIPv4 ? reinterpret_cast<sockaddr*>(&address) : reinterpret_cast<sockaddr*>(&address6);
	bool isAnswered = connect(visitor, place, isIPv4 ? sizeof(address) : sizeof(address6)) == 0;
	RunFrames(0.1, 10.0);
	char byte = 0;
	isAnswered = isAnswered && recv(visitor, &byte, 1, MSG_DONTWAIT) == 0;
	close(visitor);
	return isAnswered;
}

} // namespace

TEST(ServerHostTest, AllPackagesTakeEachStepTogether)
{
	engine::SceneObject& server = engine::SceneObject::Create("Server");
	server.AddComponent<ServerSettingsData>();
	server.AddComponent<PlayFabServerManager>();
	engine::SceneObject::Create("A", &server).AddComponent<NotingPackage>();
	engine::SceneObject::Create("B", &server).AddComponent<NotingPackage>();
	server.AddComponent<MainContextView>();
	EXPECT_THAT(g_Steps, testing::ElementsAre("map A", "map B", "post A", "post B", "launch A", "launch B"));
}

TEST(ServerHostTest, LogFileGetsALineForEachMessage)
{
	engine::SceneObject& server = engine::SceneObject::Create("Server");
	auto& settings = server.AddComponent<ServerSettingsData>();
	server.AddComponent<PlayFabServerManager>();
	const auto& view = server.AddComponent<MainContextView>();
	auto& log = view.Context().Injection().GetInstance<LogSignal>();

	std::vector<engine::LogLevel> levels;
	engine::Log::SetSink([&](engine::LogLevel inLevel, std::string_view) { levels.push_back(inLevel); });
	settings.IsCustomLogFile = true;
	settings.LogFilePath = engine::Storage::Folder() + "/server.log";
	engine::Storage::Write("server.log", "an older line\n");
	log(LoggerTypes::Warning, "beware");
	settings.IsCustomLogFile = false;
	log(LoggerTypes::Info, "not for the file");
	settings.IsCustomLogFile = true;
	log(LoggerTypes::Error, std::runtime_error("broken"));
	engine::Log::SetSink({});
	using engine::LogLevel;
	EXPECT_THAT(levels,
	            testing::ElementsAre(LogLevel::Warning, LogLevel::Information, LogLevel::Error, LogLevel::Error));
	EXPECT_THAT(engine::Storage::Read("server.log").value_or(""),
	            testing::StartsWith("an older line\nWarning: beware\nStatus: broken\nStatus-Stack: "));
}

TEST(ServerHostTest, ValidatorAlwaysGetsAResponse)
{
	// A free port, because other servers may run on this machine.
	int free = NetServerOperations::CreateSocketAndConnect(AF_INET, 0);
	sockaddr_in address{};
	socklen_t size = sizeof(address);
	getsockname(free, reinterpret_cast<sockaddr*>(&address), &size);
	NetServerOperations::SocketCloseSafe(free);
	const int port = ntohs(address.sin_port);

	auto& operations = engine::SceneObject::Create("Server").AddComponent<NetServerOperations>();
	operations.SetPort(port);
	operations.StartBegin();
	for (int i = 0; i < 100; ++i)
	{
		ASSERT_TRUE(IsAnswered(AF_INET, port)) << i;
	}
	const bool hasIPv6 = std::ifstream("/proc/net/if_inet6").peek() != EOF; // many containers don't
	EXPECT_EQ(IsAnswered(AF_INET6, port), hasIPv6);
	operations.ShutdownBegin();
	EXPECT_FALSE(IsAnswered(AF_INET, port));
}

TEST(ServerHostTest, ProfilerWritesTwoSecondsOfEveryHalfMinute)
{
	engine::SceneObject& server = engine::SceneObject::Create("Server");
	server.AddComponent<ServerSettingsData>().OutputFilesDirectory = engine::Storage::Folder();
	server.AddComponent<ProfilerServerHook>();
	const auto countLines = [] {
		const std::string log = engine::Storage::Read("profiler.log").value_or("");
		return std::count(log.begin(), log.end(), '\n');
	};
	RunSeconds(29.0);
	EXPECT_EQ(countLines(), 0);
	RunSeconds(5.0);
	const auto lines = countLines();
	EXPECT_NEAR(static_cast<double>(lines), 2.0 / engine::Time::SERVER_FRAME, 3.0);
	RunSeconds(20.0);
	EXPECT_EQ(countLines(), lines);
	RunSeconds(12.0);
	EXPECT_NEAR(static_cast<double>(countLines()), 2.0 * static_cast<double>(lines), 3.0);
}

TEST(ServerHostTest, ChatMessagesReachTheSignal)
{
	auto& listener = engine::SceneObject::Create("Listener").AddComponent<NetChatListener>();
	const auto message = PF_ChatMessageEvent::Create();
	listener.OnEvent(*message); // has no receiver yet
	ChatMessageEventSignal signal;
	int heard = 0;
	signal.Add([&](PF_ChatMessageEvent& inEvent) { heard += &inEvent == &*message ? 1 : 0; });
	listener.ChatMessage = &signal;
	listener.OnEvent(*message);
	EXPECT_EQ(heard, 1);
}
