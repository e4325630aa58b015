#include "engine/net/Link.h"
#include "engine/net/Replica.h"
#include "engine/net/Transport.h"
#include "tests/support/MemoryTransport.h"
#include "tests/support/SampleNetwork.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>

using namespace engine;

namespace
{

// Both ends of one connection in this process, and one entity that the server replicates.
class LinkTest : public testing::Test, private PacketHandler
{
protected:
	LinkTest()
	{
		m_Server.LocalStates().Add(ENTITY, m_Values, false, m_Step);
		m_Client.RemoteStates().Add(ENTITY, m_State.Type());
	}

	// Sends a packet each way. Returns the names of the properties that the client received.
	std::string Exchange(bool inIsLost = false)
	{
		Tell(inIsLost);
		m_Client.Send(m_Transport, *this, m_Step, m_Step);
		m_Server.Read(m_Line.FromSession.back(), *this, m_Step);
		m_Line = {};
		return m_Arrived;
	}
	// Sends a packet from the server to the client.
	void Tell(bool inIsLost = false)
	{
		++m_Step;
		m_Values.Capture(m_Step);
		m_Arrived.clear();
		m_Server.Send(m_Transport, *this, m_Step, m_Step);
		EXPECT_LE(m_Line.FromSession.back().size(), static_cast<std::size_t>(Transport::MAX_DATAGRAM));
		if (!inIsLost)
		{
			m_Client.Read(m_Line.FromSession.back(), *this, m_Step);
		}
		m_Line = {};
	}

	// Changes the health of many new entities at once.
	void ChangeEntities(EntityId inCount)
	{
		for (EntityId entity = ENTITY + 1; entity <= ENTITY + inCount; ++entity)
		{
			SampleState& state = m_OtherStates.emplace_back();
			Replica& values = m_OtherValues.emplace_back(state);
			m_Server.LocalStates().Add(entity, values, false, m_Step);
			m_Client.RemoteStates().Add(entity, state.Type());
			state.SetInteger(SampleState::HEALTH, 40);
			values.Capture(m_Step + 1);
		}
	}

	void TurnOtherEntities(float inYaw, int inHealth = 40)
	{
		for (std::size_t i = 0; i < m_OtherStates.size(); ++i)
		{
			m_OtherStates[i].SetFloat(SampleState::YAW, inYaw);
			m_OtherStates[i].SetInteger(SampleState::HEALTH, inHealth);
			m_OtherValues[i].Capture(m_Step + 1);
		}
	}

	SampleState m_State;
	SampleState m_Copy; // the client's copy
	Link m_Server{0, {}};
	int m_Messages = 0; // that the client received

private:
	static constexpr EntityId ENTITY = 1;

	void HandleMessage(Link&, BitReader&) override { ++m_Messages; }
	void HandleUnreliable(Link&, BitReader&, bool) override {}
	void HandleValue(Link&, EntityId, const Property& inProperty, const WireValue& inValue) override
	{
		inValue.ToSlots(inProperty, &m_Copy.SlotAt(inProperty.FirstSlot));
		m_Arrived += (m_Arrived.empty() ? "" : " ") + inProperty.Name;
	}
	void WriteCommands(Link&, BitWriter&) override {}
	void ReadCommands(Link&, BitReader&) override {}

	MemoryTransport::Line m_Line;
	MemoryTransport m_Transport{m_Line};
	Link m_Client{0, {}};
	Replica m_Values{m_State};
	std::deque<SampleState> m_OtherStates;
	std::deque<Replica> m_OtherValues;
	int m_Step = 1;
	std::string m_Arrived;
};

} // namespace

TEST_F(LinkTest, OnlyChangedAndLostPropertiesAreSent)
{
	m_State.SetInteger(SampleState::HEALTH, 40);
	m_State.SetInteger(SampleState::SECRET, 7);
	EXPECT_EQ(Exchange(), "Health");
	EXPECT_EQ(Exchange(), "");

	m_State.SetBool(SampleState::IS_DEAD, true);
	Exchange(true);
	EXPECT_EQ(Exchange(), ""); // the client's ack of this packet reveals the loss
	EXPECT_EQ(Exchange(), "IsDead");
	EXPECT_EQ(Exchange(), "");
}

TEST_F(LinkTest, OversizedPropertyIsSentInAPacketOfItsOwn)
{
	const std::string name(200, 'x');
	m_State.SetInteger(SampleState::HEALTH, 40);
	m_State.SetText(SampleState::NAME, name);
	EXPECT_EQ(Exchange(), "Health");
	m_State.SetBool(SampleState::IS_DEAD, true);
	EXPECT_EQ(Exchange(), "Name");
	EXPECT_EQ(Exchange(), "IsDead");
	EXPECT_EQ(m_Copy.Text(SampleState::NAME).Text(), name);
}

// Each step alone is too small to count as a change.
TEST_F(LinkTest, SlowTurnsAreSent)
{
	for (int i = 1; i <= 50; ++i)
	{
		m_State.SetQuaternion(SampleState::AIM, Quaternion::FromEuler(0.0f, 0.1f * static_cast<float>(i), 0.0f));
		Exchange();
	}
	EXPECT_NEAR(m_Copy.Quaternion(SampleState::AIM).Euler().Y, 5.0f, 0.2f);
}

// The transport rejects larger packets. Their contents would be sent again, with the same result.
TEST_F(LinkTest, ChangesThatExceedThePacketSizeAreSentInTheNextPacket)
{
	ChangeEntities(250);
	EXPECT_EQ(std::ranges::count(Exchange() + Exchange(), 'H'), 250) << "the first letter of \"Health\"";
}

// Otherwise characters would stutter in gunfights, which cause many other changes.
TEST_F(LinkTest, EveryPacketMovesAllEntitiesDespiteManyOtherChanges)
{
	constexpr int ENTITIES = 60;
	ChangeEntities(ENTITIES);
	for (int i = 1; i <= 30; ++i)
	{
		TurnOtherEntities(10.0f * static_cast<float>(i), 40 + i);
		EXPECT_EQ(std::ranges::count(Exchange(), 'Y'), ENTITIES) << "the first letter of \"Yaw\"";
	}
}

// Packet numbers wrap around after 65536, and the old value is still the baseline of the next delta.
TEST_F(LinkTest, DeltaBaselineSurvivesSequenceNumberWraparound)
{
	float yaw = 0.0f;
	for (const int packets : {10, 40'000, 65'535, 10})
	{
		yaw += 1.0f;
		m_State.SetFloat(SampleState::YAW, yaw);
		for (int i = 0; i < packets; ++i)
		{
			Exchange();
		}
		EXPECT_NEAR(m_Copy.Float(SampleState::YAW), yaw, 0.02f);
	}
}

// The client reads all queued packets at once, and has acknowledged none of them.
TEST_F(LinkTest, ReceiverCatchesUpAfterMinutesWithoutAcknowledging)
{
	const auto turn = [&](int inPacket) { m_State.SetFloat(SampleState::YAW, static_cast<float>(inPacket % 300)); };
	for (int packet = 0; packet < 5000; ++packet)
	{
		turn(packet);
		Tell();
	}
	for (int packet = 0; packet < 50; ++packet)
	{
		turn(packet);
		Exchange();
		EXPECT_NEAR(m_Copy.Float(SampleState::YAW), static_cast<float>(packet), 0.02f);
	}
}

// Otherwise the server would think that each new client has no traffic.
TEST_F(LinkTest, TrafficCountsFromTheFirstPacket)
{
	m_Server.HandleSecond(); // a second can end before the first packet
	Exchange();
	EXPECT_GT(m_Server.BitsPerSecondIn(), 0);
	EXPECT_GT(m_Server.BitsPerSecondOut(), 0);
	m_Server.HandleSecond();
	m_Server.HandleSecond();
	EXPECT_EQ(m_Server.BitsPerSecondIn(), 0);
}

// Shots and kills are such messages. Waiting for the retransmission would delay them, and all later ones, by a round
// trip.
TEST_F(LinkTest, LossyConnectionRepeatsShortMessages)
{
	BitWriter shot;
	shot.WriteBits(1, 8);
	Exchange(true);
	Exchange(); // the client's ack of this packet reveals the loss
	m_Server.Messages().Send(shot);
	Tell(true);
	Tell();
	EXPECT_EQ(m_Messages, 1);
	Exchange();
	EXPECT_EQ(m_Messages, 1) << "received twice";
	EXPECT_TRUE(m_Server.Messages().IsIdle());
}
