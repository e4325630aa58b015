#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/Connection.h"
#include "engine/net/ReliableChannel.h"
#include "engine/net/RingQueue.h"
#include "engine/net/StateReceiver.h"
#include "engine/net/StateSender.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

class Link;
class Transport;

// Reads and writes the contents of packets.
class PacketHandler
{
public:
	virtual void HandleMessage(Link& inLink, BitReader& inMessage) = 0;
	// An unreliable event. A duplicate must be parsed, but has no effect.
	virtual void HandleUnreliable(Link& inLink, BitReader& inPacket, bool inIsNew) = 0;
	virtual void HandleValue(Link& inLink, EntityId inEntity, const Property& inProperty, const WireValue& inValue) = 0;
	virtual void WriteCommands(Link& inLink, BitWriter& outPacket) = 0;
	virtual void ReadCommands(Link& inLink, BitReader& inPacket) = 0;

protected:
	~PacketHandler() = default;
};

// The packet layer of one connection: sequence numbers, and acknowledgements of received packets. It fills each packet
// with the data of highest priority.
//
// A packet: its sequence number; the newest one received from the peer, with an ack bitfield for the 16 before it; how
// far back the baseline of the deltas lies; the sender's server frame (whole, until the peer has acknowledged a
// packet); then commands or results, reliable messages, unreliable messages, entity states.
class Link
{
public:
	enum class Phase
	{
		Handshake, // the server has not accepted the client yet
		Open,
		Closing // sends what is queued, ignores what arrives
	};

	Link(int inPeer, const EndPoint& inEndPoint) : m_Peer(inPeer), m_EndPoint(inEndPoint) {}

	int Peer() const { return m_Peer; }
	const EndPoint& RemoteEndPoint() const { return m_EndPoint; }
	Phase State() const { return m_Phase; }
	double PhaseSince() const { return m_PhaseSince; }
	void SetPhase(Phase inPhase);

	engine::Connection* Connection() const { return m_Connection.get(); }
	void SetConnection(std::unique_ptr<engine::Connection> inConnection);
	// A dropped link neither sends nor receives until it is removed.
	bool IsDropped() const { return m_IsDropped; }
	void MarkDropped() { m_IsDropped = true; }

	// --- Contents ---
	ReliableChannel& Messages() { return m_Reliable; }
	UnreliableChannel& Repeated() { return m_Unreliable; }
	StateSender& LocalStates() { return m_LocalStates; }
	StateReceiver& RemoteStates() { return m_RemoteStates; }

	// --- Packets ---
	// Whether to send a packet in this simulation step.
	bool IsDue(int inStep) const;
	void Send(Transport& outTransport, PacketHandler& inHandler, int inStep, int inServerFrame);
	// Throws a PacketError.
	void Read(const std::vector<std::uint8_t>& inBytes, PacketHandler& inHandler, int inServerFrame);

	// The server frame of the packet that is being read, and of the one before it.
	int ArrivedFrame() const { return m_ArrivedFrame; }
	int PreviousFrame() const { return m_PreviousFrame; }
	int BitsPerSecondIn() const { return m_In.Latest() * 8; }
	// In the current second.
	int BytesIn() const { return m_In.Bytes; }
	int SpawnBytesIn() const { return m_SpawnsIn.Bytes; }
	void CountSpawn(int inBytes) { m_SpawnsIn.Bytes += inBytes; }
	int BitsPerSecondOut() const { return m_Out.Latest() * 8; }
	void HandleSecond();
	// In unscaled seconds.
	double LastArrival() const { return m_LastArrival; }
	// Average round-trip time (RTT) in seconds; 0 until a packet is acknowledged.
	double RoundTrip() const { return m_RoundTrip; }
	// Whether the peer keeps sending, but has stopped acknowledging.
	bool IsDeaf() const { return m_DeafSeconds > MAX_DEAF_SECONDS; }

	// Spawns and despawns to be sent to this peer. Used by EntityReplicator.
	struct ReplicationState
	{
		struct Creation
		{
			EntityId Entity;
			std::uint32_t Message;
			bool IsController;
			int Step;
		};

		bool IsOpen = false; // the peer is in the current scene
		std::vector<EntityId> New;
		std::vector<Creation> InFlight;
		std::vector<EntityId> Despawns;
	};
	ReplicationState& Entities() { return m_ReplicationState; }

	// On a client: the message that told the server that the scene is loaded.
	void SetSceneLoadedMessage(std::uint32_t inNumber) { m_SceneLoadedMessage = inNumber; }
	bool IsSceneLoadAcknowledged() const { return m_Reliable.IsDelivered(m_SceneLoadedMessage); }

private:
	struct Sent
	{
		std::uint16_t Number = 0;
		double Time = 0.0;
		std::vector<std::uint32_t> Messages;
		std::vector<SentProperty> Properties;
	};

	struct Rate
	{
		int Bytes = 0;       // in the current second
		int LastSecond = -1; // -1 until the first second with traffic is over

		int Latest() const { return LastSecond < 0 ? Bytes : LastSecond; }
	};

	void HandleAcknowledgement(std::uint16_t inNewest, std::uint32_t inBefore);
	void HandleDelivery(const Sent& inSent, bool inHasArrived, bool inIsCertain);

	int m_Peer;
	EndPoint m_EndPoint;
	Phase m_Phase = Phase::Handshake;
	double m_PhaseSince = 0.0;
	bool m_IsDropped = false;
	std::unique_ptr<engine::Connection> m_Connection;

	ReliableChannel m_Reliable;
	UnreliableChannel m_Unreliable;
	StateSender m_LocalStates;
	StateReceiver m_RemoteStates;

	std::uint16_t m_NextNumber = 1;
	int m_LastSentStep = 0;
	BitWriter m_Packet; // reused, to save allocations
	RingQueue<Sent> m_InFlight;
	bool m_HasAck = false; // the peer has acknowledged a packet
	std::uint16_t m_NewestAcknowledged = 0;
	double m_LossyUntil = 0.0; // some seconds after the latest lost packet

	std::int64_t m_NewestReceived = 0; // in full, although packets carry 16 bits of it
	std::uint32_t m_AckBits = 0;       // ack bitfield of the packets before it
	int m_ArrivedFrame = 0;
	int m_PreviousFrame = 0;

	Rate m_In;
	Rate m_Out;
	Rate m_SpawnsIn;
	double m_LastArrival = 0.0;
	double m_RoundTrip = 0.0;
	static constexpr int MAX_DEAF_SECONDS = 15;
	int m_DeafSeconds = 0; // with packets, but without an acknowledgement
	ReplicationState m_ReplicationState;
	std::uint32_t m_SceneLoadedMessage = 0;
};

} // namespace engine
