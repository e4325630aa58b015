#include "tests/support/Frames.h"
#include "tests/support/MemoryTransport.h"
#include "tests/support/SampleNetwork.h"

#include <gtest/gtest.h>

using namespace engine;

namespace
{

// One end of a connection; the test plays the network and the other end.
class SessionTest : public testing::Test
{
protected:
	SessionTest() { SampleNetwork::SetUp(); }

	void Start(bool inIsServer)
	{
		m_Line = {};
		Network::StartWithTransport([this] { return std::make_unique<MemoryTransport>(m_Line); }, inIsServer);
		RunSeconds(0.1);
	}

	// All packets that a client sends from its greeting to its disconnect.
	std::vector<std::vector<std::uint8_t>> RecordClientPackets()
	{
		Start(false);
		Network::Connect({}, std::make_shared<SampleToken>("Anna"));
		RunSeconds(0.1);
		Network::Shutdown();
		RunSeconds(0.1);
		return m_Line.FromSession;
	}

	MemoryTransport::Line m_Line;
};

} // namespace

// A player whose disconnect packets are all lost would stay in the match until the timeout, half a minute later.
TEST_F(SessionTest, OneOfThreeDisconnectPacketsSuffices)
{
	const std::vector<std::vector<std::uint8_t>> visit = RecordClientPackets();
	Start(true);
	m_Line.Connect();
	m_Line.Deliver(visit.front());
	RunSeconds(0.1);
	EXPECT_EQ(Network::Clients().size(), 1u);
	m_Line.Deliver(visit.back());
	RunSeconds(0.1);
	EXPECT_EQ(Network::Clients().size(), 0u);
	EXPECT_TRUE(SampleListener::Get().Has("disconnected Anna: "));
}

TEST_F(SessionTest, PacketFloodDisconnectsTheClient)
{
	const std::vector<std::uint8_t> greeting = RecordClientPackets().front();
	for (const auto& [packets, isTooMuch] : {std::pair(20, false), std::pair(80, true)})
	{
		Start(true);
		m_Line.Connect();
		m_Line.Deliver(greeting);
		for (int i = 0; i < packets; ++i)
		{
			m_Line.Deliver(std::vector<std::uint8_t>(1000));
		}
		RunSeconds(0.1);
		EXPECT_EQ(m_Line.IsClosed, isTooMuch);
		EXPECT_EQ(Network::Clients().empty(), isTooMuch);
		Network::Shutdown();
		RunSeconds(0.1);
	}
}

TEST_F(SessionTest, ClientThatAcknowledgesNothingIsDisconnected)
{
	std::vector<std::vector<std::uint8_t>> visit = RecordClientPackets();
	Start(true);
	m_Line.Connect();
	m_Line.Deliver(visit.front());
	int number = 1;
	const auto isClosedAfter = [&](int inSeconds) {
		for (const int end = number + inSeconds * Network::STEPS_PER_SECOND; number < end;)
		{
			++number;
			visit[1][0] = static_cast<std::uint8_t>(number);
			visit[1][1] = static_cast<std::uint8_t>(number >> 8);
			m_Line.Deliver(visit[1]);
			RunFrame();
		}
		return m_Line.IsClosed;
	};
	EXPECT_FALSE(isClosedAfter(10));
	EXPECT_TRUE(isClosedAfter(10));
}

// A lobby may wait long for its first player, and packets carry truncated frame numbers.
TEST_F(SessionTest, ClientLearnsTheFrameNumberOfALongRunningServer)
{
	const std::vector<std::uint8_t> greeting = RecordClientPackets().front();
	Start(true);
	RunSeconds(20.0 * 60.0);
	m_Line.Connect();
	m_Line.Deliver(greeting);
	RunSeconds(0.1);
	const int frame = Network::ServerFrame();
	const std::vector<std::uint8_t> welcome = m_Line.FromSession.front();
	Network::Shutdown();
	RunSeconds(0.1);

	Start(false);
	Network::Connect({});
	m_Line.Deliver(welcome);
	RunSeconds(1.0);
	ASSERT_TRUE(Network::IsConnected());
	EXPECT_NEAR(Network::ServerFrame(), frame + Network::STEPS_PER_SECOND, 10);
}

TEST_F(SessionTest, UnansweredOrInvalidHandshakeFailsToConnect)
{
	Start(false);
	const struct
	{
		const char* Why;
		std::vector<TransportEvent> Answers;
	} cases[] = {
	    {"silence", {}},
	    {"nonsense", {{TransportEvent::Kind::Received, 0, {}, {1}}}},
	    {"hung up", {{TransportEvent::Kind::Disconnected, 0, {}, {}}}},
	};
	for (const auto& given : cases)
	{
		SampleListener::Get().Notes.clear();
		Network::Connect({});
		m_Line.ToSession.insert(m_Line.ToSession.end(), given.Answers.begin(), given.Answers.end());
		RunSeconds(12.0);
		EXPECT_EQ(SampleListener::Get().Notes, std::vector<std::string>{"connect failed"}) << given.Why;
	}
}
