#include "engine/net/Transport.h"
#include "engine/core/Time.h"
#include "tests/support/AttackedConnection.h"

#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sched.h>
#include <sys/socket.h>
#include <unistd.h>

#include <linux/net_tstamp.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>
#include <functional>
#include <iterator>
#include <random>
#include <set>

using namespace engine;

namespace
{

constexpr std::uint8_t WORD[] = {1};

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
			if (Server != nullptr)
			{
				Server->Send(0, WORD);
			}
			Client->Send(0, WORD);
			while (const auto event = Server != nullptr ? Server->Poll() : std::nullopt)
			{
				HasCome = HasCome || event->What == TransportEvent::Kind::Connected;
				HasGone = HasGone || event->What == TransportEvent::Kind::Disconnected;
			}
			while (const auto event = Client->Poll())
			{
				HasLostServer = HasLostServer || event->What == TransportEvent::Kind::Disconnected;
				ReceivedByClient += event->What == TransportEvent::Kind::Received ? 1 : 0;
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
	int ReceivedByClient = 0;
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

// Gives the client another port, and the given IP address.
void MoveTo(std::uint32_t inAddress, const Transport& inClient)
{
	const int other = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
	const sockaddr_in address{AF_INET, 0, {htonl(inAddress)}, {}};
	EXPECT_EQ(bind(other, reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
	EXPECT_GE(dup2(other, FindSocket(inClient.LocalEndPoint().Port)), 0);
	close(other);
}

// A connect request without a cookie, with another public key each time.
std::array<std::uint8_t, 66> MakeRequest(std::uint32_t inNumber)
{
	std::array<std::uint8_t, 66> datagram{};
	std::memcpy(datagram.data() + 2, &inNumber, sizeof(inNumber));
	return datagram;
}

} // namespace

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
			for (int i = 0; i < PLAYERS; ++i)
			{
				server->Send(i, WORD);
			}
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

// A phone leaves the Wi-Fi, or a router restarts.
TEST(Transport, ClientStaysConnectedWhenItsAddressChanges)
{
	Pair pair;
	MoveTo(EndPoint::LOOPBACK, *pair.Client);
	pair.ReceivedByClient = 0;
	EXPECT_FALSE(pair.RunUntil([&] { return pair.HasGone || pair.HasLostServer; }, 30.0));
	EXPECT_GT(pair.ReceivedByClient, 29 * 30);
}

// Otherwise two addresses would be enough to take all slots.
TEST(Transport, ClientsThatChangeTheirAddressCountAgainstTheLimitOfTheNewOne)
{
	constexpr int CLIENTS = 20; // at each of two addresses
	constexpr int MAX_PER_ADDRESS = 24;
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 128, true);
	std::vector<std::unique_ptr<Transport>> clients;
	// Returns how many clients the server reaches in the last frames. On a busy machine, packets may take some.
	const auto run = [&](int inFrames) {
		constexpr int COUNTED = 5;
		std::set<const Transport*> reached;
		for (int frame = 0; frame < inFrames; ++frame)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (server->Poll())
			{
			}
			for (int i = 0; i < static_cast<int>(clients.size()); ++i)
			{
				server->Send(i, WORD);
			}
			for (const std::unique_ptr<Transport>& client : clients)
			{
				while (const auto event = client->Poll())
				{
					if (event->What == TransportEvent::Kind::Received && frame >= inFrames - COUNTED)
					{
						reached.insert(client.get());
					}
				}
				client->Send(0, WORD);
			}
		}
		return static_cast<int>(reached.size());
	};
	for (int i = 0; i < 2 * CLIENTS; ++i)
	{
		clients.push_back(Transport::Open({EndPoint::LOOPBACK + 1 + i % 2, 0, {}}, 1, false));
		clients.back()->Connect(server->LocalEndPoint());
		run(5);
	}
	EXPECT_EQ(run(5), 2 * CLIENTS);
	for (int i = 0; i < 2 * CLIENTS; i += 2)
	{
		MoveTo(EndPoint::LOOPBACK + 2, *clients[static_cast<std::size_t>(i)]);
	}
	EXPECT_EQ(run(90), MAX_PER_ADDRESS);
}

TEST(Transport, HostsThatConnectAllTheTimeDoNotKeepOthersOut)
{
	constexpr int HOSTS = 8;
	constexpr int CLIENTS = 12; // of each
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 128, true);
	std::vector<std::unique_ptr<Transport>> hostile;
	for (int i = 0; i < HOSTS * CLIENTS; ++i)
	{
		hostile.push_back(Transport::Open({EndPoint::LOOPBACK + 1 + i % HOSTS, 0, {}}, 1, false));
		hostile.back()->Connect(server->LocalEndPoint());
	}
	const std::unique_ptr<Transport> player = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 1, false);
	// Returns whether the player gets in. Their packets arrive last in each frame.
	const auto run = [&](double inSeconds) {
		bool isConnected = false;
		for (const double end = Time::Now() + inSeconds; Time::Now() < end && !isConnected;)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (server->Poll())
			{
			}
			for (const std::unique_ptr<Transport>& client : hostile)
			{
				while (client->Poll())
				{
					client->Disconnect(0);
					client->Connect(server->LocalEndPoint());
				}
			}
			isConnected = player->Poll().has_value();
		}
		return isConnected;
	};
	run(2.0);
	player->Connect(server->LocalEndPoint());
	EXPECT_TRUE(run(5.0));
}

// Their sender addresses can be those of a victim.
TEST(Transport, ServerNeverSendsStrangersMoreThanTheyHaveSent)
{
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 8, true);
	const int stranger = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
	const sockaddr_in address{AF_INET, htons(server->LocalEndPoint().Port), {htonl(INADDR_LOOPBACK)}, {}};
	std::array<std::uint8_t, 1400> datagram{};
	for (std::size_t size = 0; size <= datagram.size(); ++size)
	{
		datagram[0] = static_cast<std::uint8_t>(size % 8);
		for (const std::size_t length : {size, MakeRequest(0).size()})
		{
			sendto(stranger, datagram.data(), length, 0, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
			EXPECT_FALSE(server->Poll());
			std::array<std::uint8_t, 2000> response;
			EXPECT_LE(recv(stranger, response.data(), response.size(), 0), static_cast<ssize_t>(length));
			EXPECT_EQ(recv(stranger, response.data(), response.size(), 0), -1) << "a second response";
		}
	}
	close(stranger);
}

TEST(Transport, AttackerOnTheNetworkCanOnlyDropPackets)
{
	std::mt19937 random(1);
	const struct
	{
		const char* Name;
		AttackedConnection::Choice Choose;
		int Received; // packets per second
	} attacks[] = {
	    {"none", {}, 29},
	    {"a copy of each packet arrives first, from another address", &AttackedConnection::ChooseCopies, 29},
	    {"all", [&](int inBelow) { return static_cast<int>(random() % static_cast<unsigned>(inBelow)); }, 5},
	};
	AttackedConnection connection;
	connection.RunFrames(30, {});
	for (const auto& attack : attacks)
	{
		constexpr int SECONDS = 60;
		EXPECT_GE(connection.RunFrames(30 * SECONDS, attack.Choose), attack.Received * SECONDS) << attack.Name;
		connection.RunFrames(30, {}); // the attacker may have changed the client's address
		EXPECT_GE(connection.RunFrames(30, {}), 29) << "after the attack: " << attack.Name;
		EXPECT_FALSE(connection.HasAcceptedForgery()) << attack.Name;
		EXPECT_FALSE(connection.HasEnded()) << attack.Name;
	}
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
	std::uint32_t number = 0;
	int frames = 0;
	for (bool hasCome = false; !hasCome && frames < 150; ++frames)
	{
		Time::Advance(Time::SERVER_FRAME);
		for (int i = 0; i < CONNECTS_PER_FRAME; ++i)
		{
			const auto datagram = MakeRequest(++number);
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

TEST(Transport, FloodOfConnectRequestsDoesNotLoseThePacketsOfPlayers)
{
	constexpr int FRAMES = 10;
	constexpr int MAX_FLOOD = 3000; // datagrams per frame; less if the system allows only small buffers
	int buffer = 0;
	std::ifstream("/proc/sys/net/core/rmem_max") >> buffer;
	const int flood = std::min(buffer / 500, MAX_FLOOD);
	Pair pair;
	const int crowd = socket(AF_INET, SOCK_DGRAM, 0);
	const sockaddr_in address{AF_INET, htons(pair.Server->LocalEndPoint().Port), {htonl(INADDR_LOOPBACK)}, {}};
	int received = 0;
	for (int frame = 0; frame < FRAMES; ++frame)
	{
		Time::Advance(Time::SERVER_FRAME);
		for (int i = 0; i < flood; ++i)
		{
			const auto datagram = MakeRequest(static_cast<std::uint32_t>(i));
			sendto(crowd, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&address),
			       sizeof(address));
		}
		pair.Client->Send(0, WORD);
		while (pair.Server->Poll())
		{
			++received;
		}
	}
	close(crowd);
	EXPECT_EQ(received, FRAMES);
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
	std::uint32_t number = 0;
	int frames = 0;
	for (bool hasCome = false; !hasCome && frames < FLOODED_FRAMES + 90; ++frames)
	{
		Time::Advance(Time::SERVER_FRAME);
		for (int i = 0; i < CONNECTS_PER_FRAME; ++i)
		{
			const int stranger = socket(AF_INET, SOCK_DGRAM, 0);
			const sockaddr_in sender{AF_INET, 0, {htonl(INADDR_LOOPBACK + 100 + ++number)}, {}};
			bind(stranger, reinterpret_cast<const sockaddr*>(&sender), sizeof(sender));
			const auto datagram = MakeRequest(number);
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
				client->Send(0, WORD);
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

// The server accepts only a few in each frame.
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
			client->Send(0, WORD);
		}
	}
	EXPECT_EQ(connected, PLACES);
}
