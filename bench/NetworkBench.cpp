// Cost of a match in bandwidth and on the server: eight clients, each a process of its own, whose players run, look
// around and fire bursts all the time. Targets: under 5 KB/s down and 3 KB/s up for each client, and under 0.2 ms of
// CPU time per simulation step on the server.
//
// The steps are as far apart as in a match, so the CPU time includes refilling the caches. About half of it is the
// kernel's sockets, and it varies by a third with the load of the machine: to compare two builds, run them alternately
// several times.

#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Connection.h"
#include "engine/net/NetBehaviour.h"
#include "engine/net/Network.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/NetSessionInternal_User.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <filesystem>
#include <fstream>

using namespace engine;

namespace
{

constexpr int CLIENTS = 8;
constexpr double WARM_UP = 3.0;
constexpr double SECONDS = 20.0;
constexpr int PLAYER = 1001;

class AdmitAll final : public GlobalEventListener
{
public:
	void ConnectRequest(const EndPoint& inEndPoint, const TokenHandle&) override { Network::Accept(inEndPoint); }
	void Connected(Connection& inConnection) override
	{
		if (Network::IsServer())
		{
			Network::Instantiate(PLAYER).AssignControl(inConnection);
		}
	}
};
const Registration<AdmitAll> ADMIT("BenchAdmitAll");

// A player who never stands still: runs in changing directions, sweeps the view, and fires three seconds out of five.
class BenchPlayer final : public NetBehaviourOf<IB_PlayerState>
{
public:
	void SimulateController() override
	{
		Wander();
		const auto input = B_PlayerMoveCommand::Create();
		input->SetMoveAxisVertical(m_Forward);
		input->SetMoveAxisHorizontal(m_Sideways);
		input->SetYaw(m_Yaw);
		input->SetPitch(m_Pitch);
		input->SetSprint(true);
		input->SetShoot(IsShooting());
		input->SetControllerPosition(m_Position);
		input->SetShootOffset(Aim());
		input->SetDistance(m_Range);
		input->SetWeaponID(12);
		input->SetTimeStamp(static_cast<float>(Time::Now()));
		Entity().QueueInput(*input);
		if (IsShooting() && ++m_Steps % 3 == 0)
		{
			const auto bullet = CreateBulletEvent::Create(EventTargets::Others);
			bullet->SetSource(&Entity());
			bullet->SetPosition(m_Position + Vector3(0.0f, 1.5f, 0.0f));
			bullet->SetDirection(Aim().Normalized());
			bullet->SetFrame(Network::ServerFrame());
			Network::Send(bullet);
		}
	}

	void ExecuteCommand(NetCommand& inCommand, bool inIsReset) override
	{
		if (inIsReset)
		{
			return;
		}
		auto& command = static_cast<B_PlayerMoveCommand&>(inCommand);
		const IB_PlayerMoveCommandInput& input = command.Input();
		State()->SetPosition(input.ControllerPosition());
		State()->SetYaw(input.Yaw());
		State()->SetPitch(input.Pitch());
		State()->SetShootOffset(input.ShootOffset());
		State()->SetShoot(input.Shoot());
		State()->SetWeaponID(input.WeaponID());
		State()->SetFloat(4, input.MoveAxisVertical() * 5.0f); // animator parameters
		State()->SetFloat(5, input.MoveAxisHorizontal() * 5.0f);
		command.Result().SetPosition(input.ControllerPosition());
		command.Result().SetYaw(input.Yaw());
		command.Result().SetTimeStamp(input.TimeStamp());
		// Every fifth bullet hits a player.
		if (input.Shoot() && ++m_Steps % 15 == 0)
		{
			const auto damage = Player_DamageEvent::Create(EventTargets::AllClients);
			damage->SetSource(&Entity());
			damage->SetTarget(Network::Entities().front());
			damage->SetDamage(20.0f);
			Network::Send(damage);
			State()->SetHPNormalized(Random::Range(0.1f, 1.0f));
		}
	}

private:
	void Wander()
	{
		const float step = 1.0f / Network::STEPS_PER_SECOND;
		m_Forward = std::clamp(m_Forward + Random::Range(-0.2f, 0.2f), -1.0f, 1.0f);
		m_Sideways = std::clamp(m_Sideways + Random::Range(-0.2f, 0.2f), -1.0f, 1.0f);
		m_Turn = std::clamp(m_Turn + Random::Range(-60.0f, 60.0f), -180.0f, 180.0f);
		m_Yaw = Repeat(m_Yaw + m_Turn * step, 360.0f);
		m_Pitch = std::clamp(m_Pitch + Random::Range(-2.0f, 2.0f), -40.0f, 40.0f);
		m_Range = std::clamp(m_Range + Random::Range(-2.0f, 2.0f), 3.0f, 35.0f);
		const Quaternion facing = Quaternion::FromEuler(0.0f, m_Yaw, 0.0f);
		m_Position += facing * Vector3(m_Sideways, 0.0f, m_Forward).Normalized() * (5.0f * step);
	}
	Vector3 Aim() const { return Quaternion::FromEuler(-m_Pitch, m_Yaw, 0.0f) * Vector3(0.0f, 0.0f, m_Range); }
	static bool IsShooting() { return std::fmod(Time::Now(), 5.0) < 3.0; }

	Vector3 m_Position{Random::Range(-50.0f, 50.0f), 0.0f, Random::Range(-50.0f, 50.0f)};
	float m_Forward = 1.0f;
	float m_Sideways = 0.0f;
	float m_Turn = 0.0f;
	float m_Yaw = 0.0f;
	float m_Pitch = 0.0f;
	float m_Range = 20.0f;
	int m_Steps = 0;
};
const Registration<BenchPlayer> BENCH_PLAYER("BenchPlayer");

void SetUpNetwork()
{
	const std::filesystem::path folder = std::filesystem::path(Storage::Folder()) / "network-bench";
	std::filesystem::create_directories(folder / "templates");
	std::ofstream(folder / "templates/Player.xml")
	    << R"(<Object name="Player"><NetEntity State="B_PlayerState"/><BenchPlayer/></Object>)";
	Resources::SetDataFolder(folder.string());
	EntityTemplates::Register(PLAYER, "Player");
	Network::SetUp({.EnvironmentSetup = &NetSessionInternal_User::EnvironmentSetup,
	                .GlobalBehaviours = {"TokenRegister", "BenchAdmitAll"}});
}

double ProcessorSeconds()
{
	timespec time{};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
	return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Reports the bytes that this process sends per second, and the CPU time of its network per step.
void Measure(Board& outBoard, const std::string& inName)
{
	RunFrames(WARM_UP);
	const auto sent = [] { return static_cast<double>(Network::BytesSent()); };
	const double before = sent();
	double processor = 0.0;
	double next = Time::Real();
	const int frames = static_cast<int>(SECONDS * Network::STEPS_PER_SECOND);
	for (int i = 0; i < frames; ++i)
	{
		Time::Advance(Time::SERVER_FRAME);
		const double start = ProcessorSeconds();
		Network::Receive();
		Network::Publish();
		processor += ProcessorSeconds() - start;
		next += Time::SERVER_FRAME;
		const double left = std::max(0.0, next - Time::Real());
		const timespec wait{0, static_cast<long>(std::min(left, 0.9) * 1e9)};
		nanosleep(&wait, nullptr);
	}
	outBoard.Write(inName + " bytes", (sent() - before) / SECONDS);
	outBoard.Write(inName + " processor", processor / frames);
}

void EightPlayersFight(benchmark::State& inState)
{
	const std::string data = Resources::DataFolder();
	SetUpNetwork();
	Processes processes;
	processes.Add("server", [](Board& board) {
		LocalNetwork::StartServer(board);
		RunFramesUntil([] { return Network::Clients().size() == CLIENTS; }, 20.0);
		board.Write("all here", "");
		Measure(board, "server");
	});
	for (int i = 0; i < CLIENTS; ++i)
	{
		const std::string name = "client " + std::to_string(i);
		processes.Add(name, [name, i](Board& board) {
			Random::Seed(static_cast<std::uint64_t>(i) + 1);
			Network::Connect(LocalNetwork::StartClient(board));
			RunFramesUntil([&] { return board.Has("all here"); }, 20.0);
			Measure(board, name);
		});
	}
	for (auto _ : inState)
	{
		const Board& board = processes.Run(120.0);
		Resources::SetDataFolder(data); // for the next benchmarks
		double up = 0.0;
		for (int i = 0; i < CLIENTS; ++i)
		{
			up += board.ReadNumber("client " + std::to_string(i) + " bytes") / CLIENTS;
		}
		inState.counters["down B/s"] = board.ReadNumber("server bytes") / CLIENTS;
		inState.counters["up B/s"] = up;
		inState.counters["server us/step"] = board.ReadNumber("server processor") * 1e6;
	}
}
BENCHMARK(EightPlayersFight)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

} // namespace
