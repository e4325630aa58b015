// Fuzz test: feeds a server, a client and the token readers with malformed packets, and attacks encrypted connections.
// See tools/fuzz.

#include "tests/support/AttackedConnection.h"
#include "tests/support/MemoryTransport.h"

#include "engine/core/ComponentType.h"
#include "engine/core/DestroyQueue.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/net/BitStream.h"
#include "engine/net/Connection.h"
#include "engine/net/NetBehaviour.h"
#include "engine/net/Network.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/NetSessionInternal_User.h"
#include "game/net/schema/tokens/NetConnectToken.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>

using namespace engine;

namespace
{

using Packets = std::vector<std::vector<std::uint8_t>>;

constexpr int PLAYER = 1001;
constexpr int GRENADE = 1002; // clients may create it

class FuzzListener final : public GlobalEventListener
{
public:
	void ConnectRequest(const EndPoint& inEndPoint, const TokenHandle& inToken) override
	{
		Network::Accept(inEndPoint, inToken);
	}
	void StartDone() override
	{
		if (Network::IsServer())
		{
			Network::Instantiate(PLAYER); // without a controller
		}
	}
	void Connected(Connection& inConnection) override;
};
const Registration<FuzzListener> LISTENER("FuzzListener");

class FuzzBody final : public NetBehaviour
{
public:
	void Attached() override
	{
		for (const Property& property : Entity().State()->Type().Properties())
		{
			Entity().State()->AddCallback(property.Path, this, &FuzzBody::Count);
		}
	}
	void SimulateController() override { Entity().QueueInput(*B_PlayerMoveCommand::Create()); }
	void Count() { ++m_Changes; }

private:
	int m_Changes = 0;
};
const Registration<FuzzBody> BODY("FuzzBody");

void FuzzListener::Connected(Connection& inConnection)
{
	if (Network::IsServer())
	{
		Network::Instantiate(PLAYER, inConnection.ConnectToken()).AssignControl(inConnection);
	}
	else
	{
		Network::Instantiate(GRENADE, inConnection.ConnectToken());
	}
}

// The recorded packets of a server and a client up to the point where both have entities. Only one of them can run in
// this process at a time, so each is replayed what the other sent.
struct Conversation
{
	Packets FromClient;
	Packets FromServer;
};
Conversation g_Recorded;

MemoryTransport::Line g_Line;

// The parts of a frame that the network needs.
void RunFrame(double inSeconds)
{
	Time::Advance(inSeconds);
	Network::Receive();
	DestroyQueue::Flush();
	Network::Publish();
	Scenes::ApplyPendingLoads();
}

void Play(bool inIsServer, const Packets& inFromPeer, int inFrames)
{
	g_Line = {};
	Network::StartWithTransport([] { return std::make_unique<MemoryTransport>(g_Line); }, inIsServer);
	RunFrame(Time::SERVER_FRAME);
	inIsServer ? g_Line.Connect() : Network::Connect({}, std::make_shared<NetConnectToken>("id", "name", "hash"));
	// The greeting must be sent before the response arrives.
	RunFrame(2.0 * Time::SERVER_FRAME);
	for (const std::vector<std::uint8_t>& packet : inFromPeer)
	{
		g_Line.Deliver(packet);
		if (&packet == &inFromPeer.front())
		{
			RunFrame(2.0 * Time::SERVER_FRAME);
		}
	}
	RunFrame(Time::SERVER_FRAME);
	for (int i = 0; i < inFrames; ++i)
	{
		RunFrame(Time::SERVER_FRAME);
	}
}

void Stop()
{
	Network::Shutdown();
	RunFrame(Time::SERVER_FRAME);
	Scenes::Clear();
}

void Record()
{
	for (int round = 0; round < 4; ++round)
	{
		Play(false, g_Recorded.FromServer, 4);
		g_Recorded.FromClient = g_Line.FromSession;
		Stop();
		Play(true, g_Recorded.FromClient, 4);
		g_Recorded.FromServer = g_Line.FromSession;
		Stop();
	}
}

void WriteFile(const std::filesystem::path& inPath, const std::string& inText)
{
	std::filesystem::create_directories(inPath.parent_path());
	std::ofstream(inPath, std::ios::binary) << inText;
}

// Valid packets are the best seeds for a fuzzer.
void WriteSeeds(const std::filesystem::path& inFolder)
{
	int number = 0;
	for (const bool isServer : {true, false})
	{
		for (const std::vector<std::uint8_t>& packet : isServer ? g_Recorded.FromClient : g_Recorded.FromServer)
		{
			std::string seed(1, isServer ? '\0' : '\1');
			seed += static_cast<char>(packet.size() - 2);
			seed += static_cast<char>((packet.size() - 2) >> 8);
			seed.append(packet.begin() + 2, packet.end());
			WriteFile(inFolder / ("recorded-" + std::to_string(number++)), seed);
		}
	}
}

// The input is a sequence of packets, each preceded by its length. Sequence numbers are added, because few packets
// would be accepted otherwise.
void Feed(bool inIsServer, const Packets& inBefore, const std::uint8_t* inBytes, std::size_t inSize)
{
	Play(inIsServer, inBefore, 0);
	auto number = static_cast<std::uint16_t>(inBefore.size());
	while (inSize >= 2)
	{
		const std::size_t size = std::min<std::size_t>(inBytes[0] | inBytes[1] << 8, inSize - 2);
		++number;
		std::vector<std::uint8_t> packet{static_cast<std::uint8_t>(number), static_cast<std::uint8_t>(number >> 8)};
		packet.insert(packet.end(), inBytes + 2, inBytes + 2 + size);
		g_Line.Deliver(std::move(packet));
		inBytes += 2 + size;
		inSize -= 2 + size;
	}
	RunFrame(Time::SERVER_FRAME);
	RunFrame(Time::SERVER_FRAME);
	Stop();
}

// The input decides what an attacker on the network does with a connection, from its handshake on.
void FeedAttacker(const std::uint8_t* inBytes, std::size_t inSize)
{
	constexpr int FRAMES = 60;
	AttackedConnection connection;
	connection.RunFrames(FRAMES, [&](int inBelow) {
		const int choice = inSize > 0 ? *inBytes : inBelow - 1;
		inBytes += inSize > 0 ? 1 : 0;
		inSize -= inSize > 0 ? 1 : 0;
		return choice % inBelow;
	});
	if (connection.HasAcceptedForgery())
	{
		std::abort();
	}
}

// Every token that can be read must also be writable.
void FeedTokens(const std::uint8_t* inBytes, std::size_t inSize)
{
	Play(true, {}, 0);
	try
	{
		BitReader reader(inBytes, inSize);
		while (const TokenHandle token = TokenRegistry::Read(reader))
		{
			BitWriter writer;
			TokenRegistry::Write(writer, token);
			BitReader again(writer.Bytes());
			if (TokenRegistry::Read(again) == nullptr)
			{
				std::abort();
			}
		}
	}
	catch (const PacketError&)
	{
	}
	Stop();
}

} // namespace

extern "C" int LLVMFuzzerInitialize(int* inCount, char*** inArguments)
{
	const std::filesystem::path folder = std::filesystem::temp_directory_path() / "heist-fuzz";
	Storage::SetFolder(folder.string());
	Resources::SetDataFolder(folder.string());
	WriteFile(folder / "templates/Player.xml",
	          R"(<Object name="Player"><NetEntity State="B_PlayerState"/><FuzzBody/></Object>)");
	WriteFile(folder / "templates/Grenade.xml",
	          R"(<Object name="Grenade"><NetEntity State="B_ProjectilePhysicsState"/><FuzzBody/></Object>)");
	EntityTemplates::Register(PLAYER, "Player");
	EntityTemplates::Register(GRENADE, "Grenade", true);
	// The game's own setup also writes a catalogue, which would take longer than the packets.
	const auto registerTypes = [] {
		for (const NetType* type : NetSessionInternal_User::RegisteredTypes())
		{
			NetTypes::Register(*type);
		}
	};
	Network::SetUp({.EnvironmentSetup = registerTypes,
	                .GetSceneIndex = [](const std::string&) { return 0; },
	                .GetSceneName = [](int) -> std::string { throw std::out_of_range("no scene"); },
	                .GlobalBehaviours = {"TokenRegister", "FuzzListener"}});
	Record();
	for (int i = 1; i < *inCount; ++i)
	{
		if (std::filesystem::is_directory((*inArguments)[i]))
		{
			WriteSeeds((*inArguments)[i]);
			break;
		}
	}
	return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* inBytes, std::size_t inSize)
{
	if (inSize < 1)
	{
		return 0;
	}
	const std::uint8_t* bytes = inBytes + 1;
	const std::size_t size = inSize - 1;
	switch (inBytes[0] % 5)
	{
	case 0:
		Feed(true, g_Recorded.FromClient, bytes, size);
		break;
	case 1:
		Feed(false, g_Recorded.FromServer, bytes, size);
		break;
	case 2:
		FeedTokens(bytes, size);
		break;
	case 3:
		FeedAttacker(bytes, size);
		break;
	default:
		// A client that never sent its greeting.
		Feed(true, {}, bytes, size);
		break;
	}
	return 0;
}
