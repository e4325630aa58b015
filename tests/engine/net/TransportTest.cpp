#include "engine/net/Transport.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

#include <enet/enet.h>
#include <netinet/in.h>
#include <sched.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <linux/net_tstamp.h>

#include <fstream>
#include <functional>
#include <iterator>
#include <random>

using namespace engine;

namespace
{

constexpr std::uint8_t WORD[] = {1};

int g_SecondsClockIsAhead = 0;

// A server and one connected client.
struct Pair
{
	Pair()
	{
		Transport::FollowGameTime();
		Server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 8, true);
		Client = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 1, false);
		Client->Connect(Server->LocalEndPoint());
		EXPECT_TRUE(RunUntil([this] { return HasCome; }, 2.0));
	}

	// Runs both ends. Returns false if the condition isn't met in time.
	template <class Condition>
	bool RunUntil(const Condition& inCondition, double inSeconds)
	{
		for (const double end = Time::Now() + inSeconds; !inCondition() && Time::Now() < end;)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (const auto event = Server != nullptr ? Server->Poll() : std::nullopt)
			{
				HasCome = HasCome || event->What == TransportEvent::Kind::Connected;
				HasGone = HasGone || event->What == TransportEvent::Kind::Disconnected;
			}
			while (const auto event = IsClientDeaf ? std::nullopt : Client->Poll())
			{
				HasLostServer = HasLostServer || event->What == TransportEvent::Kind::Disconnected;
			}
		}
		return inCondition();
	}

	// Polls only the client, as if the server were silent. Returns whether the client has timed out.
	bool Listen(double inSeconds)
	{
		for (const double end = Time::Now() + inSeconds; Time::Now() < end;)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (const auto event = Client->Poll())
			{
				HasLostServer = HasLostServer || event->What == TransportEvent::Kind::Disconnected;
			}
		}
		return HasLostServer;
	}

	std::unique_ptr<Transport> Server;
	std::unique_ptr<Transport> Client;
	bool HasCome = false;
	bool HasGone = false;
	bool HasLostServer = false;
	bool IsClientDeaf = false;
};

// Returns the descriptor of this process's socket with that port, or -1.
int FindSocket(int inPort)
{
	for (int file = 3; file < 1024; ++file)
	{
		sockaddr_in address{};
		socklen_t size = sizeof(address);
		if (getsockname(file, reinterpret_cast<sockaddr*>(&address), &size) == 0 && ntohs(address.sin_port) == inPort)
		{
			return file;
		}
	}
	return -1;
}

void DropReceivedPackets(const Transport& inTransport)
{
	char lost[Transport::MAX_DATAGRAM];
	while (recv(FindSocket(inTransport.LocalEndPoint().Port), lost, sizeof(lost), MSG_DONTWAIT) >= 0)
	{
	}
}

// The first packet of the connect handshake, with another connect ID each time.
std::vector<std::uint8_t> MakeConnectPacket(enet_uint32 inNumber)
{
	ENetProtocolHeader header{};
	header.peerID = ENET_HOST_TO_NET_16(0x8FFF);
	ENetProtocolConnect connect{};
	connect.header.command = 0x82;
	connect.header.channelID = 0xFF;
	connect.header.reliableSequenceNumber = ENET_HOST_TO_NET_16(1);
	connect.outgoingPeerID = ENET_HOST_TO_NET_16(static_cast<enet_uint16>(inNumber % 1000));
	connect.incomingSessionID = connect.outgoingSessionID = 0xFF;
	connect.mtu = ENET_HOST_TO_NET_32(1400);
	connect.windowSize = ENET_HOST_TO_NET_32(ENET_PROTOCOL_MAXIMUM_WINDOW_SIZE);
	connect.channelCount = ENET_HOST_TO_NET_32(1);
	connect.connectID = inNumber;
	enet_uint32 checksum = 0;
	const ENetBuffer parts[] = {{&header, sizeof(header)}, {&checksum, sizeof(checksum)}, {&connect, sizeof(connect)}};
	checksum = enet_crc32(parts, std::size(parts));
	std::vector<std::uint8_t> datagram;
	for (const ENetBuffer& part : parts)
	{
		const auto* bytes = static_cast<const std::uint8_t*>(part.data);
		datagram.insert(datagram.end(), bytes, bytes + part.dataLength);
	}
	return datagram;
}

} // namespace

// Replaces the C library's function, from which ENet has its time.
extern "C" int gettimeofday(timeval* outTime, void*) noexcept
{
	timespec now{};
	clock_gettime(CLOCK_REALTIME, &now);
	*outTime = {now.tv_sec + g_SecondsClockIsAhead, now.tv_nsec / 1000};
	return 0;
}

TEST(Transport, SettingTheSystemClockKeepsTheConnection)
{
	const auto server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 8, true);
	const auto client = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 1, false);
	client->Connect(server->LocalEndPoint());
	std::optional<TransportEvent> event;
	for (const double end = Time::Real() + 10.0; !event && Time::Real() < end;)
	{
		Time::Advance(Time::SERVER_FRAME);
		event = server->Poll();
		g_SecondsClockIsAhead += 3600;
		event = event ? event : client->Poll();
	}
	ASSERT_TRUE(event);
	EXPECT_EQ(event->What, TransportEvent::Kind::Connected);
}

TEST(Transport, ClientNoticesAnEndedServerProcessWithinSeconds)
{
	Pair pair;
	pair.Server.reset();
	EXPECT_TRUE(pair.RunUntil([&] { return pair.HasLostServer; }, 6.0));
}

// Some machines allow binding to the address of the router in front of them, but the router forwards the players'
// packets to the machine's own address.
TEST(Transport, ServerListensOnItsOwnAddressesIfGivenThatOfItsRouter)
{
	if (unshare(CLONE_NEWNET) != 0 && unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0)
	{
		GTEST_SKIP() << "this machine doesn't allow network namespaces";
	}
	std::ofstream("/proc/sys/net/ipv4/ip_nonlocal_bind") << 1;
	const auto server = Transport::Open({*EndPoint::ParseAddress("203.0.113.7"), 0, {}}, 8, true);
	EXPECT_EQ(server->LocalEndPoint().Address, 0u) << "0 is any";
}

// Its machine or the connection is gone: nothing comes back, not even an ICMP "port unreachable".
TEST(Transport, SilentServerTimesOutOnlyAfterATolerableOutage)
{
	Pair pair;
	EXPECT_FALSE(pair.Listen(8.0));
	EXPECT_FALSE(pair.RunUntil([&] { return pair.HasLostServer; }, 2.0));
	Time::Advance(8.0); // the client loads a map
	EXPECT_FALSE(pair.Listen(8.0));
	EXPECT_TRUE(pair.Listen(4.0));
}

// Routers report lost connections as socket errors, too. Here, transmit timestamps stand in for such errors.
TEST(Transport, OnlyAConnectionRefusalMeansThatTheServerHasEnded)
{
	Pair pair;
	constexpr int TOLD_OF_EACH = SOF_TIMESTAMPING_TX_SOFTWARE | SOF_TIMESTAMPING_SOFTWARE | SOF_TIMESTAMPING_OPT_TSONLY;
	ASSERT_EQ(setsockopt(FindSocket(pair.Client->LocalEndPoint().Port), SOL_SOCKET, SO_TIMESTAMPING, &TOLD_OF_EACH,
	                     sizeof(TOLD_OF_EACH)),
	          0);
	EXPECT_FALSE(pair.Listen(8.0));
}

// The server's pings are repeated at increasing intervals. All are lost during the outage, and some of the later ones
// as well.
TEST(Transport, ClientsThatReturnWithinTheTimeoutStayConnected)
{
	constexpr int PLAYERS = 20;
	constexpr double SECONDS_AWAY = 9.0; // a second later, the player would search another server
	constexpr int LOST = 10;             // one in ten frames
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, PLAYERS, true);
	std::vector<std::unique_ptr<Transport>> players;
	std::mt19937 random(1);
	int gone = 0;
	const auto run = [&](double inSeconds, const std::function<bool()>& inIsLost) {
		for (const double end = Time::Now() + inSeconds; Time::Now() < end;)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (const auto event = server->Poll())
			{
				gone += event->What == TransportEvent::Kind::Disconnected ? 1 : 0;
			}
			for (const std::unique_ptr<Transport>& player : players)
			{
				if (inIsLost())
				{
					DropReceivedPackets(*player);
					continue;
				}
				while (player->Poll())
				{
				}
				player->Send(0, WORD);
				player->Flush();
			}
		}
	};
	for (int i = 0; i < PLAYERS; ++i)
	{
		players.push_back(Transport::Open({EndPoint::LOOPBACK, 0, {}}, 1, false));
		players.back()->Connect(server->LocalEndPoint());
		run(0.3, [] { return false; });
	}
	run(SECONDS_AWAY, [] { return true; });
	run(60.0, [&] { return random() % LOST == 0; });
	EXPECT_EQ(gone, 0);
}

TEST(Transport, ClientThatNeverAcknowledgesTimesOut)
{
	Pair pair;
	const auto isGone = [&] {
		pair.Client->Send(0, WORD);
		pair.Client->Flush();
		return pair.HasGone;
	};
	pair.IsClientDeaf = true;
	EXPECT_TRUE(pair.RunUntil(isGone, 90.0));
}

// Disconnect packets in the client's name, for every possible slot and session.
TEST(Transport, SpoofedDisconnectIsIgnored)
{
	constexpr char DISCONNECT = 4;
	Pair pair;
	const int line = FindSocket(pair.Client->LocalEndPoint().Port);
	ASSERT_NE(line, -1);
	const sockaddr_in server{AF_INET, htons(pair.Server->LocalEndPoint().Port), {htonl(INADDR_LOOPBACK)}, {}};
	for (int place = 0; place < 8; ++place)
	{
		for (int session = 0; session < 4; ++session)
		{
			const char datagram[] = {
			    static_cast<char>(session << 4), static_cast<char>(place), DISCONNECT, '\xff', 0, 1, 0, 0, 0, 0};
			sendto(line, datagram, sizeof(datagram), 0, reinterpret_cast<const sockaddr*>(&server), sizeof(server));
		}
	}
	EXPECT_FALSE(pair.RunUntil([&] { return pair.HasGone || pair.HasLostServer; }, 1.0));
}

// Clients that never complete the handshake must not take the slot of a player who wants to rejoin.
TEST(Transport, ConnectFloodFromOneAddressDoesNotBlockOtherClients)
{
	constexpr int CONNECTS_PER_FRAME = 170; // 5,000 per second
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 128, true);
	const sockaddr_in address{AF_INET, htons(server->LocalEndPoint().Port), {htonl(INADDR_LOOPBACK)}, {}};
	const int crowd = socket(AF_INET, SOCK_DGRAM, 0);
	std::unique_ptr<Transport> player;
	enet_uint32 number = 0;
	int frames = 0;
	for (bool hasCome = false; !hasCome && frames < 150; ++frames)
	{
		Time::Advance(Time::SERVER_FRAME);
		for (int i = 0; i < CONNECTS_PER_FRAME; ++i)
		{
			const std::vector<std::uint8_t> datagram = MakeConnectPacket(++number);
			sendto(crowd, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&address),
			       sizeof(address));
		}
		if (frames == 60)
		{
			player = Transport::Open({EndPoint::LOOPBACK + 1, 0, {}}, 1, false);
			player->Connect(server->LocalEndPoint());
		}
		while (server->Poll())
		{
		}
		while (const auto event = player != nullptr ? player->Poll() : std::nullopt)
		{
			hasCome = hasCome || event->What == TransportEvent::Kind::Connected;
		}
	}
	close(crowd);
	EXPECT_LT(frames, 150) << "within three seconds";
}

// Sender addresses can be spoofed, so that each connect request seems to come from another client.
TEST(Transport, SpoofedConnectFloodDoesNotBlockNewClients)
{
	constexpr int CONNECTS_PER_FRAME = 33; // 1,000 per second
	constexpr int FLOODED_FRAMES = 60;
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 128, true);
	const sockaddr_in address{AF_INET, htons(server->LocalEndPoint().Port), {htonl(INADDR_LOOPBACK)}, {}};
	std::unique_ptr<Transport> player;
	enet_uint32 number = 0;
	int frames = 0;
	for (bool hasCome = false; !hasCome && frames < FLOODED_FRAMES + 90; ++frames)
	{
		Time::Advance(Time::SERVER_FRAME);
		for (int i = 0; i < CONNECTS_PER_FRAME; ++i)
		{
			const int stranger = socket(AF_INET, SOCK_DGRAM, 0);
			const sockaddr_in sender{AF_INET, 0, {htonl(INADDR_LOOPBACK + 100 + ++number)}, {}};
			bind(stranger, reinterpret_cast<const sockaddr*>(&sender), sizeof(sender));
			const std::vector<std::uint8_t> datagram = MakeConnectPacket(number);
			sendto(stranger, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&address),
			       sizeof(address));
			close(stranger);
		}
		if (frames == FLOODED_FRAMES)
		{
			player = Transport::Open({EndPoint::LOOPBACK + 1, 0, {}}, 1, false);
			player->Connect(server->LocalEndPoint());
		}
		while (const auto event = server->Poll())
		{
			EXPECT_NE(event->What, TransportEvent::Kind::Disconnected) << "a stranger's connection took a slot";
		}
		while (const auto event = player != nullptr ? player->Poll() : std::nullopt)
		{
			hasCome = hasCome || event->What == TransportEvent::Kind::Connected;
		}
	}
	EXPECT_LT(frames, FLOODED_FRAMES + 90) << "within three seconds";
}

// The clients connect, but never send their greeting.
TEST(Transport, IdleConnectionsFromManyAddressesDoNotBlockNewClients)
{
	constexpr int PLACES = 128;
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, PLACES, true);
	std::vector<std::unique_ptr<Transport>> clients;
	const auto comeFrom = [&](int inAddress) {
		clients.push_back(Transport::Open({EndPoint::LOOPBACK + inAddress, 0, {}}, 1, false));
		clients.back()->Connect(server->LocalEndPoint());
	};
	const auto run = [&](int inFrames) {
		bool hasLastCome = false;
		for (int frame = 0; frame < inFrames && !hasLastCome; ++frame)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (server->Poll())
			{
			}
			for (const std::unique_ptr<Transport>& client : clients)
			{
				while (const auto event = client->Poll())
				{
					hasLastCome = client == clients.back() && event->What == TransportEvent::Kind::Connected;
				}
			}
		}
		return hasLastCome;
	};
	for (int i = 0; i < 2 * PLACES; ++i)
	{
		comeFrom(10 + i % 10);
		run(1);
	}
	comeFrom(1);
	EXPECT_TRUE(run(90)) << "within three seconds";
}

// The server keeps only a few free slots available at a time.
TEST(Transport, SimultaneousConnectsFillAllSlots)
{
	constexpr int PLACES = 20;
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, PLACES, true);
	int connected = 0;
	std::vector<std::unique_ptr<Transport>> clients;
	for (int frame = 0; frame < 150; ++frame)
	{
		Time::Advance(Time::SERVER_FRAME);
		while (const std::optional<TransportEvent> event = server->Poll())
		{
			connected += event->What == TransportEvent::Kind::Connected ? 1 : 0;
		}
		while (clients.size() < PLACES + 2)
		{
			clients.emplace_back(Transport::Open({}, 1, false))->Connect(server->LocalEndPoint());
		}
		for (const std::unique_ptr<Transport>& client : clients)
		{
			while (client->Poll())
			{
			}
		}
	}
	EXPECT_EQ(connected, PLACES);
}
