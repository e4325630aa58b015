#include "engine/net/Link.h"

#include "engine/core/Time.h"
#include "engine/net/BitStream.h"
#include "engine/net/InterpolationClock.h"
#include "engine/net/Transport.h"

#include <algorithm>

namespace engine
{

namespace
{

constexpr int ACK_BITS = 16;
constexpr int BASE_BITS = 5;
constexpr int WHOLE_FRAME_BITS = 30; // more than a year of frames
constexpr int MAX_BASE_DISTANCE = (1 << BASE_BITS) - 1;
// For the end markers of the lists in a packet.
constexpr int RESERVED_BYTES = 32;

// Whether one sequence number follows another. They wrap around after 65536.
bool IsNewer(std::uint16_t inNumber, std::uint16_t inThan)
{
	return static_cast<std::int16_t>(static_cast<std::uint16_t>(inNumber - inThan)) > 0;
}

} // namespace

void Link::SetPhase(Phase inPhase)
{
	m_Phase = inPhase;
	m_PhaseSince = Time::UnscaledNow();
}

void Link::SetConnection(std::unique_ptr<engine::Connection> inConnection)
{
	m_Connection = std::move(inConnection);
}

void Link::HandleSecond()
{
	m_DeafSeconds += m_In.Bytes > 0 ? 1 : 0;
	for (Rate* rate : {&m_In, &m_Out, &m_SpawnsIn})
	{
		// Seconds end for all connections at once, so one may end before a new client's first packet.
		if (rate->Bytes > 0 || rate->LastSecond >= 0)
		{
			rate->LastSecond = std::exchange(rate->Bytes, 0);
		}
	}
}

bool Link::IsDue(int inStep) const
{
	// Congestion control: with more than half a second of packets unacknowledged, only every third step sends one.
	// Otherwise they would pile up in front of a slow connection.
	constexpr std::size_t MANY_IN_FLIGHT = 16;
	return inStep - m_LastSentStep >= (m_InFlight.Count() < MANY_IN_FLIGHT ? 1 : 3);
}

void Link::Send(Transport& outTransport, PacketHandler& inHandler, int inStep, int inServerFrame)
{
	constexpr std::size_t MAX_IN_FLIGHT = 512;
	if (m_InFlight.Count() == MAX_IN_FLIGHT)
	{
		// The peer keeps sending, but acknowledges nothing.
		HandleDelivery(m_InFlight.Front(), false, false);
		m_InFlight.PopFront();
	}
	BitWriter& packet = m_Packet;
	packet.Clear();
	Sent& sent = m_InFlight.PushBack();
	sent.Number = m_NextNumber++;
	sent.Time = Time::UnscaledNow();
	sent.Messages.clear();
	sent.Properties.clear();
	packet.WriteBits(sent.Number, 16);
	packet.WriteBits(static_cast<std::uint16_t>(m_NewestReceived), 16);
	packet.WriteBits(m_AckBits, ACK_BITS);
	const int baseDistance = static_cast<std::uint16_t>(sent.Number - m_NewestAcknowledged);
	const bool hasBase = m_HasAck && baseDistance <= MAX_BASE_DISTANCE;
	packet.WriteBits(hasBase ? static_cast<std::uint32_t>(baseDistance) : 0, BASE_BITS);
	// Until it has received a packet, the peer can't complete a shortened frame number.
	packet.WriteBool(m_HasAck);
	m_HasAck ? WriteFrame(packet, inServerFrame)
	         : packet.WriteBits(static_cast<std::uint32_t>(inServerFrame), WHOLE_FRAME_BITS);

	const auto room = [&] { return Transport::MAX_DATAGRAM - RESERVED_BYTES - packet.ByteCount(); };
	inHandler.WriteCommands(*this, packet);
	m_Reliable.Write(packet, room(), sent.Time < m_LossyUntil, sent.Messages);
	m_Unreliable.Write(packet, room());
	const StateSender::Packet states{sent.Number, inStep, hasBase, room() * 8};
	m_LocalStates.Write(packet, states, sent.Properties);

	outTransport.Send(m_Peer, packet.Bytes());
	m_LastSentStep = inStep;
	m_Out.Bytes += packet.ByteCount() + Transport::OVERHEAD;
}

void Link::Read(const std::vector<std::uint8_t>& inBytes, PacketHandler& inHandler, int inServerFrame)
{
	m_In.Bytes += static_cast<int>(inBytes.size()) + Transport::OVERHEAD;
	m_LastArrival = Time::UnscaledNow();
	BitReader packet(inBytes);
	const auto number = static_cast<std::uint16_t>(packet.ReadBits(16));
	if (!IsNewer(number, static_cast<std::uint16_t>(m_NewestReceived)))
	{
		// Out of order, so it is dropped. The peer resends its contents if they still matter.
		return;
	}
	const auto newest = static_cast<std::uint16_t>(packet.ReadBits(16));
	const std::uint32_t before = packet.ReadBits(ACK_BITS);
	const int distance = static_cast<std::uint16_t>(number - m_NewestReceived);
	// Shifts the ack bitfield by the distance. The packet that was the newest becomes a bit of it.
	m_AckBits = distance > ACK_BITS ? 0 : (m_AckBits << 1 | 1) << (distance - 1);
	m_NewestReceived += distance;
	HandleAcknowledgement(newest, before);

	const std::uint32_t baseDistance = packet.ReadBits(BASE_BITS);
	m_PreviousFrame = m_ArrivedFrame;
	m_ArrivedFrame =
	    packet.ReadBool() ? ReadFrame(packet, inServerFrame) : static_cast<int>(packet.ReadBits(WHOLE_FRAME_BITS));

	inHandler.ReadCommands(*this, packet);
	m_Reliable.Read(packet);
	while (const auto message = m_Reliable.Next())
	{
		BitReader reader(*message);
		inHandler.HandleMessage(*this, reader);
	}
	while (const auto repeated = UnreliableChannel::ReadNumber(packet))
	{
		inHandler.HandleUnreliable(*this, packet, m_Unreliable.TakeNumber(*repeated));
	}
	const bool hasBase = baseDistance != 0;
	m_RemoteStates.Read(packet,
	                    {m_NewestReceived, hasBase, m_NewestReceived - (hasBase ? baseDistance : MAX_BASE_DISTANCE)},
	                    [&](EntityId inEntity, const Property& inProperty, const WireValue& inValue) {
		                    inHandler.HandleValue(*this, inEntity, inProperty, inValue);
	                    });
}

void Link::HandleAcknowledgement(std::uint16_t inNewest, std::uint32_t inBefore)
{
	while (!m_InFlight.IsEmpty() && !IsNewer(m_InFlight.Front().Number, inNewest))
	{
		const Sent& sent = m_InFlight.Front();
		const int distance = static_cast<std::uint16_t>(inNewest - sent.Number);
		if (distance == 0)
		{
			constexpr double WEIGHT = 0.1;
			const double roundTrip = Time::UnscaledNow() - sent.Time;
			m_RoundTrip += (roundTrip - m_RoundTrip) * (m_HasAck ? WEIGHT : 1.0);
			m_DeafSeconds = 0;
		}
		const bool isCertain = distance <= ACK_BITS;
		HandleDelivery(sent, distance == 0 || (isCertain && (inBefore >> (distance - 1) & 1) != 0), isCertain);
		m_InFlight.PopFront();
	}
}

void Link::HandleDelivery(const Sent& inSent, bool inHasArrived, bool inIsCertain)
{
	for (const std::uint32_t message : inSent.Messages)
	{
		inHasArrived ? m_Reliable.HandleArrived(message) : m_Reliable.HandleLost(message);
	}
	if (inHasArrived)
	{
		m_HasAck = true;
		m_NewestAcknowledged = inSent.Number;
		m_LocalStates.HandleArrived(inSent.Properties);
	}
	else
	{
		constexpr double LOSSY_SECONDS = 10.0;
		m_LossyUntil = Time::UnscaledNow() + LOSSY_SECONDS;
		m_LocalStates.HandleLost(inSent.Number, inSent.Properties, inIsCertain);
	}
}

} // namespace engine
