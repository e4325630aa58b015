#include "tests/support/Frames.h"
#include "tests/support/MemoryTransport.h"
#include "tests/support/SampleNetwork.h"

#include <gtest/gtest.h>

using namespace engine;

namespace
{

// One end of a connection, while the test is the line and the other end.
class SessionTest : public testing::Test
{
protected:
	SessionTest() { SampleNetwork::SetUp(); }

	void Start(bool inIsServer)
	{
		m_Line = {};
		Network::StartOver([this] { return std::make_unique<MemoryTransport>(m_Line); }, inIsServer);
		RunSeconds(0.1);
	}

	// What a client says from its greeting to its end.
	std::vector<std::vector<std::uint8_t>> VisitOfAClient()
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

// A player whose goodbye got lost would stand about until the line counts as dead, half a minute later.
TEST_F(SessionTest, OneOfThreeGoodbyesIsEnough)
{
	const std::vector<std::vector<std::uint8_t>> visit = VisitOfAClient();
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

TEST_F(SessionTest, WhoBuriesTheServerIsShutOut)
{
	const std::vector<std::uint8_t> greeting = VisitOfAClient().front();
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
