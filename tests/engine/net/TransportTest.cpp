#include "engine/net/Transport.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>

using namespace engine;

namespace
{

// A server and one client that has come.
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

	// False when it did not become true within so many seconds.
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
			while (const auto event = Client->Poll())
			{
				HasLostServer = HasLostServer || event->What == TransportEvent::Kind::Disconnected;
			}
		}
		return inCondition();
	}

	std::unique_ptr<Transport> Server;
	std::unique_ptr<Transport> Client;
	bool HasCome = false;
	bool HasGone = false;
	bool HasLostServer = false;
};

// Of this process, with that port.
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

} // namespace

TEST(Transport, AServerWhoseProcessHasEndedIsMissedWithinSeconds)
{
	Pair pair;
	pair.Server.reset();
	EXPECT_TRUE(pair.RunUntil([&] { return pair.HasLostServer; }, 6.0));
}

// A farewell in the client's name, for every place and session that he may have.
TEST(Transport, WhoOnlyForgesAPlayersAddressCannotSendHimAway)
{
	constexpr char FAREWELL = 4;
	Pair pair;
	const int line = FindSocket(pair.Client->LocalEndPoint().Port);
	ASSERT_NE(line, -1);
	const sockaddr_in server{AF_INET, htons(pair.Server->LocalEndPoint().Port), {htonl(INADDR_LOOPBACK)}, {}};
	for (int place = 0; place < 8; ++place)
	{
		for (int session = 0; session < 4; ++session)
		{
			const char datagram[] = {
			    static_cast<char>(session << 4), static_cast<char>(place), FAREWELL, '\xff', 0, 1, 0, 0, 0, 0};
			sendto(line, datagram, sizeof(datagram), 0, reinterpret_cast<const sockaddr*>(&server), sizeof(server));
		}
	}
	EXPECT_FALSE(pair.RunUntil([&] { return pair.HasGone || pair.HasLostServer; }, 1.0));
}

TEST(Transport, OneAddressCannotTakeAllPlaces)
{
	constexpr int PLACES = 64;
	Transport::FollowGameTime();
	const std::unique_ptr<Transport> server = Transport::Open({EndPoint::LOOPBACK, 0, {}}, PLACES, true);
	const auto knock = [&](std::uint32_t inAddress) {
		std::unique_ptr<Transport> client = Transport::Open({inAddress, 0, {}}, 1, false);
		client->Connect(server->LocalEndPoint());
		return client;
	};
	std::vector<std::unique_ptr<Transport>> crowd;
	int connected = 0;
	const auto run = [&](int inFrames) {
		for (int frame = 0; frame < inFrames; ++frame)
		{
			Time::Advance(Time::SERVER_FRAME);
			while (const std::optional<TransportEvent> event = server->Poll())
			{
				connected += event->What == TransportEvent::Kind::Connected ? 1 : 0;
			}
			for (const std::unique_ptr<Transport>& client : crowd)
			{
				while (client->Poll())
				{
				}
			}
		}
	};
	for (int i = 0; i < PLACES; ++i)
	{
		crowd.push_back(knock(EndPoint::LOOPBACK));
	}
	run(90);
	const int ofOne = connected;
	EXPECT_LT(ofOne, PLACES / 2);
	crowd.push_back(knock(EndPoint::LOOPBACK + 1));
	run(30);
	EXPECT_EQ(connected, ofOne + 1);
}

// The server keeps only a few free places in view.
TEST(Transport, ACrowdThatKnocksAtOnceGetsInUpToTheLastPlace)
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
