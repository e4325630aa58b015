// Cost of a match in the bank with eight clients, each a process of its own, whose scripted players drill, jam, carry
// and shoot. Targets: for the server at most 2 % of a core, 64 MB of memory, and 4 KB/s to each client; for a client
// that renders, 3 ms of CPU time per frame without the graphics card's work.

#include "game/backend/account/WritableAccount.h"
#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include "apps/scripted/GridPathfinder.h"
#include "apps/scripted/ScriptedClient.h"
#include "apps/scripted/ScriptedHeist.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/render/Window.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/match/modes/GameManager.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/roster/ClientManager.h"
#include "game/settings/options/SettingsManager.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <sys/resource.h>

using engine::Network;

namespace
{

constexpr int PLAYERS = 8;
constexpr double SPEED = 4.0;
constexpr double MEASURED_SECONDS = 60.0; // of the first round
constexpr int FRAMES_TO_SETTLE = 300;
constexpr int MEASURED_FRAMES = 900;
constexpr double NOTICED_MILLISECONDS = 12.0;

double ProcessorSeconds()
{
	timespec time{};
	clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Peak resident memory of this process.
double Megabytes()
{
	rusage usage{};
	getrusage(RUSAGE_SELF, &usage);
	return static_cast<double>(usage.ru_maxrss) / 1024.0;
}

void RunServer(Board& outBoard)
{
	WritableAccount::Title.GameSettings.CharacterSelectionSecs = 1;
	SetUpNetwork();
	engine::SceneObject& server = engine::SceneObject::Create("Server");
	server.SurviveSceneLoads();
	server.AddComponent<ClientManager>();
	LocalNetwork::StartServer(outBoard);
	RunFramesUntil([] { return ClientManager::ClientsCount() == PLAYERS; }, 60.0, SPEED);
	Network::LoadScene(NetScenes::HarborBank);
	RunFramesUntil(&GameManager::IsGameRunning, 60.0, SPEED);
	const double start = ProcessorSeconds();
	const auto sent = static_cast<double>(Network::BytesSent());
	RunFrames(MEASURED_SECONDS, SPEED);
	outBoard.Write("processor", (ProcessorSeconds() - start) / MEASURED_SECONDS);
	const double kilobytes = (static_cast<double>(Network::BytesSent()) - sent) / 1000.0;
	outBoard.Write("kilobytes", kilobytes / MEASURED_SECONDS / PLAYERS);
	outBoard.Write("megabytes", Megabytes());
}

void Join(const Board& inBoard, int inPlace)
{
	Settings::SettingsManager::Init();
	SetUpNetwork();
	const engine::EndPoint server = LocalNetwork::StartClient(inBoard);
	engine::SceneObject& player = engine::SceneObject::Create("Player");
	player.SurviveSceneLoads();
	auto& client = player.AddComponent<ScriptedClient>();
	client.SetChoice(inPlace / 2);
	client.TakeControls();
	player.AddComponent<ScriptedHeist>().SetIsKeen(inPlace < 2);
	const std::string name = "Player" + std::to_string(inPlace);
	client.Join(server, std::make_shared<NetConnectToken>(name, name, NetHashLoader::LoadHashFromResource()));
}

void AddPlayers(Processes& outProcesses, int inCount)
{
	for (int i = 0; i < inCount; ++i)
	{
		outProcesses.AddHelper("player " + std::to_string(i), [i](const Board& inBoard) {
			Join(inBoard, i);
			RunFrames(1000.0, SPEED);
		});
	}
}

void ServerOfAMatch(benchmark::State& outState)
{
	double processor = 0.0;
	double megabytes = 0.0;
	double kilobytes = 0.0;
	for (auto _ : outState)
	{
		Processes processes;
		processes.Add("server", RunServer);
		AddPlayers(processes, PLAYERS);
		const Board& board = processes.Run(120.0);
		processor = board.ReadNumber("processor");
		megabytes = board.ReadNumber("megabytes");
		kilobytes = board.ReadNumber("kilobytes");
	}
	outState.counters["processor seconds a second"] = processor;
	outState.counters["megabytes"] = megabytes;
	outState.counters["kilobytes a second to each"] = kilobytes;
}
BENCHMARK(ServerOfAMatch)->Iterations(1)->Unit(benchmark::kSecond);

// Returns the CPU time in milliseconds. Logs frames that a player may notice, so that the log shows what happened then.
double RunNoticedFrame()
{
	const double searches = GridPathfinder::ProcessorSeconds();
	RunFrames(engine::Time::SERVER_FRAME);
	const double frame = (ProcessorSecondsOfLastFrame() - (GridPathfinder::ProcessorSeconds() - searches)) * 1000.0;
	if (frame > NOTICED_MILLISECONDS)
	{
		engine::Log::Information("A frame took " + std::to_string(std::lround(frame)) + " ms");
	}
	return frame;
}

// Renders all that a player sees, at the best quality. The graphics driver discards the commands.
void MeasureFrames(Board& outBoard)
{
	setenv("GALLIUM_NOOP", "1", 1);
	engine::WindowOptions window;
	window.IsOffscreen = true;
	window.PrecompilesShaders = true;
	if (!engine::Window::Open(window))
	{
		return;
	}
	Join(outBoard, PLAYERS - 1);
	while (!GameManager::IsGameRunning())
	{
		RunNoticedFrame();
	}
	double longest = 0.0;
	for (int i = 0; i < FRAMES_TO_SETTLE; ++i)
	{
		longest = std::max(longest, RunNoticedFrame());
	}
	double sum = 0.0;
	for (int i = 0; i < MEASURED_FRAMES; ++i)
	{
		const double frame = RunNoticedFrame();
		sum += frame;
		longest = std::max(longest, frame);
	}
	outBoard.Write("frame", sum / MEASURED_FRAMES);
	outBoard.Write("longest", longest);
}

void FrameOfAClient(benchmark::State& outState)
{
	for (auto _ : outState)
	{
		// The client's first frames take long. In lockstep, it doesn't time out meanwhile.
		Processes processes(Pace::Lockstep);
		processes.AddHelper("server", [](Board& outBoard) {
			RunServer(outBoard);
			RunFrames(1000.0);
		});
		AddPlayers(processes, PLAYERS - 1);
		processes.Add("the client", MeasureFrames);
		const Board& board = processes.Run(600.0);
		outState.counters["milliseconds"] = board.ReadNumber("frame");
		outState.counters["the longest"] = board.ReadNumber("longest");
	}
}
BENCHMARK(FrameOfAClient)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
