#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/server/roster/ClientManager.h"

#include "tests/support/GameServer.h"

#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>

using engine::Network;
using GameServer::TokenOf;
using GameServer::Visitor;

namespace
{

constexpr int VISITORS = 4; // processes
constexpr int VISITS = 50;  // of each

// Sends datagrams of random bytes: some empty, some larger than a packet may be.
void SendNoise(int inPort, engine::RandomSource& outRandom)
{
	const int stranger = socket(AF_INET, SOCK_DGRAM, 0);
	const sockaddr_in address{AF_INET, htons(static_cast<std::uint16_t>(inPort)), {htonl(INADDR_LOOPBACK)}, {}};
	for (int i = 0; i < 20; ++i)
	{
		std::string noise(static_cast<std::size_t>(i % 3 == 0 ? 0 : outRandom.Range(1, 6000)), '\0');
		for (char& byte : noise)
		{
			byte = static_cast<char>(outRandom.Range(0, 256));
		}
		sendto(stranger, noise.data(), noise.size(), 0, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
	}
	close(stranger);
}

void Visit(Board& outBoard, int inVisitor)
{
	engine::RandomSource random(static_cast<std::uint64_t>(inVisitor));
	const int port = std::stoi(outBoard.WaitFor("port"));
	outBoard.WaitFor("all are there");
	for (int visit = 0; visit < VISITS; ++visit)
	{
		const std::string name = std::to_string(inVisitor) + " " + std::to_string(visit);
		switch (visit % 4)
		{
		case 0: // claims to be a connected player
		{
			Visitor& visitor = Visitor::Join(outBoard, TokenOf("player" + std::to_string(visit % 8)));
			EXPECT_EQ(visitor.Outcome(), "refused Error_Disconnected_Unable_To_Connect");
			visitor.Leave();
			break;
		}
		case 1: // leaves during the handshake
		{
			Visitor& visitor = Visitor::Join(outBoard, TokenOf(name));
			RunFrames(0.034 * random.Range(1, 4), 10.0);
			visitor.Leave();
			break;
		}
		case 2:
			SendNoise(port, random);
			break;
		default: // joins normally, but too late
		{
			Visitor& visitor = Visitor::Join(outBoard, TokenOf(name));
			EXPECT_EQ(visitor.Outcome(), "refused Error_Disconnected_Unable_To_Connect");
			visitor.Leave();
		}
		}
	}
	outBoard.Write("visitor " + std::to_string(inVisitor), "");
}

// Stays connected all the time, and measures the gaps between the server's updates.
void Stay(Board& outBoard, const std::string& inName)
{
	const Visitor& player = Visitor::Join(outBoard, TokenOf(inName));
	int frame = 0;
	double lastNews = 0.0;
	double longestSilence = 0.0;
	RunFramesUntil(
	    [&] {
		    if (Network::ServerFrame() != frame)
		    {
			    longestSilence = std::max(longestSilence, frame != 0 ? engine::Time::Now() - lastNews : 0.0);
			    lastNews = engine::Time::Now();
			    frame = Network::ServerFrame();
		    }
		    return outBoard.Has("done");
	    },
	    60.0);
	EXPECT_TRUE(Network::IsConnected());
	EXPECT_LT(longestSilence, 0.5);
	static_cast<void>(player);
}

} // namespace

TEST(RudeVisitorsTest, EightPlayersAreUndisturbedByTwoHundredVisitors)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		GameServer::Start(outBoard);
		EXPECT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 8; }, 20.0));
		outBoard.Write("all are there", "");
		const auto haveAllCome = [&] {
			bool isOver = true;
			for (int i = 0; i < VISITORS; ++i)
			{
				isOver = isOver && outBoard.Has("visitor " + std::to_string(i));
			}
			return isOver;
		};
		// In processor time, because other processes may use the machine as well.
		double slowest = 0.0;
		EXPECT_TRUE(RunFramesUntil(
		    [&] {
			    EXPECT_EQ(ClientManager::ClientsCount(), 8);
			    slowest = std::max(slowest, ProcessorSecondsOfLastFrame());
			    return haveAllCome();
		    },
		    60.0));
		EXPECT_LT(slowest, 0.1);
		EXPECT_EQ(Network::Clients().size(), 8u);
		outBoard.Write("done", "");
	});
	for (int i = 0; i < 8; ++i)
	{
		processes.Add("player" + std::to_string(i),
		              [i](Board& outBoard) { Stay(outBoard, "player" + std::to_string(i)); });
	}
	for (int i = 0; i < VISITORS; ++i)
	{
		processes.Add("visitor" + std::to_string(i), [i](Board& outBoard) { Visit(outBoard, i); });
	}
	processes.Run();
}
