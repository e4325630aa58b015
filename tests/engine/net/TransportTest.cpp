#include "engine/net/Transport.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

using namespace engine;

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
