#include "apps/scripted/ScriptedClient.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "engine/net/BitStream.h"
#include "engine/net/NetCommand.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/net/Transport.h"
#include "game/match/modes/GameManager.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "tests/support/FuzzIterations.h"
#include "tests/support/LobbyMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <limits>
#include <span>

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

using engine::Network;
using engine::PropertyKind;

namespace
{

engine::RandomSource g_Random(0);

int Below(int inEnd)
{
	return g_Random.Range(0, inEnd);
}

bool IsOneIn(int inCount)
{
	return Below(inCount) == 0;
}

// Flips up to five bits in some of the datagrams.
class DamagingTransport final : public engine::Transport
{
public:
	explicit DamagingTransport(std::unique_ptr<Transport> inLine) : m_Line(std::move(inLine)) {}

	std::optional<engine::TransportEvent> Poll() override { return m_Line->Poll(); }
	void Connect(const engine::EndPoint& inServer) override { m_Line->Connect(inServer); }
	void Send(int inPeer, std::span<const std::uint8_t> inBytes) override
	{
		std::vector<std::uint8_t> bytes(inBytes.begin(), inBytes.end());
		for (int damages = IsOneIn(300) ? 1 + Below(5) : 0; damages > 0; --damages)
		{
			bytes[static_cast<std::size_t>(Below(static_cast<int>(bytes.size())))] ^=
			    static_cast<std::uint8_t>(1 << Below(8));
		}
		m_Line->Send(inPeer, bytes);
	}
	void Disconnect(int inPeer) override { m_Line->Disconnect(inPeer); }
	void SetIsLoading(bool inIsLoading) override { m_Line->SetIsLoading(inIsLoading); }
	std::string ChannelBinding(int inPeer) const override { return m_Line->ChannelBinding(inPeer); }
	engine::EndPoint LocalEndPoint() const override { return m_Line->LocalEndPoint(); }
	std::uint64_t BytesSent() const override { return m_Line->BytesSent(); }

private:
	std::unique_ptr<Transport> m_Line;
};

// --- Values that the setters would not take ---

float DrawNumber(const engine::FloatCompression& inRange)
{
	constexpr float FAR = 1000.0f;
	switch (Below(8))
	{
	case 0:
		return 0.0f;
	case 1:
		return std::max(inRange.Min, -1e30f);
	case 2:
		return std::min(inRange.Max, 1e30f);
	case 3:
		return IsOneIn(10) ? std::numeric_limits<float>::quiet_NaN() : 1e-30f;
	default:
		return g_Random.Range(std::max(inRange.Min, -FAR), std::min(inRange.Max, FAR));
	}
}

int DrawInteger(const engine::Property& inProperty)
{
	switch (Below(6))
	{
	case 0:
		return std::numeric_limits<int>::min();
	case 1:
		return std::numeric_limits<int>::max();
	case 2:
		return inProperty.Min;
	case 3:
		return inProperty.Max;
	default:
		return g_Random.Range(std::max(inProperty.Min, -2), std::min(inProperty.Max, 255) + 1);
	}
}

// Returns a random existing entity, or an invalid one.
engine::EntityRef DrawEntity()
{
	const std::vector<engine::NetEntity*>& entities = Network::Entities();
	return entities.empty() || IsOneIn(10)
	           ? engine::EntityRef(static_cast<engine::EntityId>(Below(1 << 20)))
	           : engine::EntityRef(entities[static_cast<std::size_t>(Below(static_cast<int>(entities.size())))]->Id());
}

std::string DrawText()
{
	constexpr const char* TEXTS[] = {"", "Anna", "%n%s", "<sprite=1>", "<color=", "\xff\xfe", "..\\..\\x", "[[[["};
	return IsOneIn(5) ? std::string(static_cast<std::size_t>(Below(3000)), 'x') : TEXTS[Below(std::size(TEXTS))];
}

engine::TokenHandle DrawToken()
{
	if (IsOneIn(2))
	{
		const auto number = [] { return DrawNumber({}); };
		return std::make_shared<GrenadeProjectileStateToken>(
		    DrawEntity(), number(), number(), engine::Vector3(number(), number(), number()), engine::Quaternion(),
		    engine::Vector3(number(), number(), number()), static_cast<WeaponDefs::WeaponID>(Below(256)));
	}
	engine::BitWriter bytes;
	bytes.WriteBool(true);
	bytes.WriteByte(1 + Below(12));
	for (int i = Below(200); i > 0; --i)
	{
		bytes.WriteByte(IsOneIn(2) ? 0 : Below(256));
	}
	try
	{
		engine::BitReader reader(bytes.Bytes());
		return engine::TokenRegistry::Read(reader);
	}
	catch (const engine::PacketError&)
	{
		return nullptr;
	}
}

void Draw(const engine::Property& inProperty, engine::NetValue* outSlots)
{
	switch (inProperty.Kind)
	{
	case PropertyKind::Integer:
		outSlots->Integer = DrawInteger(inProperty);
		break;
	case PropertyKind::Bool:
		outSlots->Integer = Below(2);
		break;
	case PropertyKind::Entity:
		outSlots->Integer = static_cast<std::int32_t>(DrawEntity().Id());
		break;
	case PropertyKind::String:
		outSlots->Object = std::make_shared<const std::string>(DrawText());
		break;
	case PropertyKind::Token:
		outSlots->Object = DrawToken();
		break;
	case PropertyKind::Guid:
		break;
	default:
		for (std::size_t i = 0; i < 4; ++i)
		{
			outSlots->Numbers[i] = DrawNumber(i < 3 ? inProperty.Axes[i] : inProperty.Component);
		}
	}
}

// Sets random values, each property with a probability of 1 / inOneIn.
void DrawAll(engine::NetObject& outObject, int inOneIn)
{
	for (const engine::Property& property : outObject.Type().Properties())
	{
		if (IsOneIn(inOneIn))
		{
			Draw(property, &outObject.SlotAt(property.FirstSlot));
			outObject.Changed().set(static_cast<std::size_t>(property.Index));
		}
	}
}

// Attacker beside a normal client. Sends events that only servers may send or that the client has no right to, about
// other players' entities, with values that no unmodified client sends.
class Attacker final : public engine::Component
{
public:
	void HandleUpdate() override
	{
		if (!Network::IsConnected())
		{
			return;
		}
		const auto* client = Holder().GetComponent<ScriptedClient>();
		if (IsOneIn(2))
		{
			SendEvent(client->Entity());
		}
		if (IsOneIn(10) && client->Entity() != nullptr)
		{
			const auto command = engine::Pooled<engine::NetCommand>::Take(*engine::NetTypes::Command());
			DrawAll(*command, 2);
			client->Entity()->QueueInput(command->InputObject());
		}
		if (IsOneIn(60))
		{
			m_Thing = Network::Instantiate(IsOneIn(20) ? 1 + Below(static_cast<int>(NetTemplates::All().size()))
			                                           : NetTemplates::ThrowingKnife,
			                               DrawToken());
		}
		if (m_Thing && m_Thing->State() != nullptr)
		{
			DrawAll(*m_Thing->State(), 10);
		}
		if (m_Thing && IsOneIn(50))
		{
			Network::Destroy(m_Thing->Holder());
		}
	}

private:
	static void SendEvent(const engine::NetEntity* inOwn)
	{
		const std::vector<const engine::NetType*>& types = engine::NetTypes::All();
		const engine::NetType& type = *types[static_cast<std::size_t>(Below(static_cast<int>(types.size())))];
		if (type.GetKind() != engine::NetType::Kind::Event)
		{
			return;
		}
		const auto event = engine::Pooled<engine::NetEvent>::Take(type);
		DrawAll(*event, 1);
		event->SetTargets(static_cast<engine::EventTargets>(Below(16)));
		event->SetTargetEntity(inOwn != nullptr && !IsOneIn(4) ? engine::EntityRef(inOwn->Id()) : DrawEntity());
		event->SetReliability(IsOneIn(2) ? engine::Reliability::Unreliable : engine::Reliability::ReliableOrdered);
		// Mostly refers to the client's own entity, because otherwise its own permission checks would drop most events.
		for (const engine::Property& property : type.Properties())
		{
			if (property.Kind == PropertyKind::Entity && inOwn != nullptr && !IsOneIn(4))
			{
				event->SlotAt(property.FirstSlot).Integer = static_cast<std::int32_t>(inOwn->Id());
			}
		}
		Network::Send(event);
	}

	engine::Ref<engine::NetEntity> m_Thing;
};
const engine::Registration<Attacker> ATTACKER_REGISTRATION("Attacker");

// --- The processes ---

constexpr double MATCH_SECONDS = 90.0;

void RunServer(Board& outBoard, std::uint64_t inSeed)
{
	constexpr const char* MAPS[] = {"HarborBank", "StripMall", "MeridianBank"};
	engine::Random::Seed(inSeed);
	LobbyMatch::StartServer(outBoard, MAPS[inSeed % std::size(MAPS)], 5.0);
	EXPECT_TRUE(RunFramesUntil(&GameManager::IsGameRunning, 120.0));
	RunFrames(MATCH_SECONDS);
	outBoard.Write("over", "");
}

// Must be able to play on, whatever the attackers send.
void PlayHonestly(Board& outBoard)
{
	outBoard.WaitFor("port");
	ScriptedClient& client = LobbyMatch::Join(outBoard, "Anna", 0);
	EXPECT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr; }, 130.0));
	EXPECT_FALSE(RunFramesUntil([&] { return !Network::IsConnected() && !outBoard.Has("over"); }, MATCH_SECONDS));
}

void RunAttacker(const Board& inBoard, const std::string& inName)
{
	ScriptedClient& client = LobbyMatch::Join(inBoard, inName, Below(8), "port", [] {
		return std::make_unique<DamagingTransport>(LobbyMatch::OpenTransport());
	});
	client.Holder().AddComponent<Attacker>();
	RunFramesUntil(&Network::IsConnected, 5.0);
	RunFramesUntil([] { return !Network::IsConnected(); }, 5.0 + Below(60));
}

// Joins again and again in new processes: the server disconnects the attacker, and the attacker's own process may
// crash.
void RejoinRepeatedly(Board& outBoard, const std::string& inName, std::uint64_t inSeed)
{
	outBoard.WaitFor("port");
	for (std::uint64_t visit = 1; !outBoard.Has("over"); ++visit)
	{
		const int process = fork();
		if (process == 0)
		{
			prctl(PR_SET_PDEATHSIG, SIGKILL);
			if (std::getenv("HEIST_FUZZ_LOUD") == nullptr)
			{
				const int nowhere = open("/dev/null", O_WRONLY);
				dup2(nowhere, STDOUT_FILENO);
				dup2(nowhere, STDERR_FILENO);
			}
			g_Random = engine::RandomSource(inSeed * 1000 + visit);
			RunAttacker(outBoard, inName);
			_exit(0);
		}
		waitpid(process, nullptr, 0);
		outBoard.Write(inName + " has come", static_cast<double>(visit));
	}
}

} // namespace

// Takes minutes, so it only runs if tools/fuzz asks for it.
TEST(HostilePlayersTest, MatchContinuesWhateverAttackersSend)
{
	if (std::getenv("HEIST_FUZZ_SECONDS") == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_FUZZ_SECONDS";
	}
	for (FuzzIterations iterations; iterations.Next() && !HasFailure();)
	{
		Processes processes(Pace::Lockstep);
		processes.Add("server", [&](Board& outBoard) { RunServer(outBoard, iterations.Seed()); });
		processes.Add("Anna", PlayHonestly);
		for (const std::string name : {"Mallory", "Trudy", "Oscar"})
		{
			processes.AddHelper(name, [&, name](Board& outBoard) {
				RejoinRepeatedly(outBoard, name, iterations.Seed() * 10 + static_cast<std::uint64_t>(name.size()));
			});
		}
		const Board& board = processes.Run(3600.0);
		std::printf("Mallory has come %s times\n", board.Read("Mallory has come").c_str());
	}
}
