#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/EntityReplicator.h"
#include "engine/net/EventRouter.h"
#include "engine/net/InterpolationClock.h"
#include "engine/net/Link.h"
#include "engine/net/Network.h"
#include "engine/net/SceneSync.h"
#include "engine/net/Transport.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

// The types of reliable messages. Their numbers are part of the protocol.
enum class MessageKind : std::uint8_t
{
	Hello,    // a client sends its token
	Accepted, // connection ID and a token
	Refused,
	Goodbye, // a peer disconnects, with a token
	LoadScene,
	SceneLoaded,
	Create,
	Detach,
	Control,
	Event
};

// The running network: a server with its clients, or a client with its server.
//
// Received data changes values immediately, but callbacks wait until all packets of the frame have been read.
class Session final : private PacketHandler
{
public:
	// Returns nullptr if no network runs.
	static Session* Get();

	Session(std::unique_ptr<Transport> inTransport, bool inIsServer, const NetworkSetup& inSetup);
	~Session();

	bool IsServer() const { return m_IsServer; }
	const NetworkSetup& Setup() const { return m_Setup; }
	Transport& GetTransport() const { return *m_Transport; }
	EntityReplicator& Entities() { return m_Entities; }
	EventRouter& Events() { return m_Events; }
	SceneSync& Scenes() { return m_Scenes; }

	// --- Connections ---
	void Connect(const EndPoint& inServer, TokenHandle inToken);
	void Answer(const EndPoint& inClient, bool inIsAccepted, TokenHandle inToken);
	void Disconnect(const Connection& inConnection, TokenHandle inToken);
	// Connection to the server on a connected client; otherwise nullptr.
	Connection* Server() const;
	std::vector<Connection*> Clients() const;
	const std::vector<Link*>& OpenLinks() const { return m_OpenLinks; }
	Link* LinkOf(const Connection& inConnection) const;
	// On a client: whether nothing has arrived from the server for so long that sending is useless.
	bool IsServerSilent() const;

	// --- Time ---
	// The number of the current simulation step, from 1.
	int Step() const { return m_Step; }
	// The step with which changes made now are sent: this frame's or, between two steps, the next one.
	int PublishingStep() const { return m_StepsDue > 0 ? m_Step : m_Step + 1; }
	int ServerFrame() const;
	// On a client: how much later than ServerFrame() the displayed moment is, in frames.
	double FrameOffset() const { return m_IsServer ? 0.0 : m_Clock.Drawn() - ServerFrame(); }

	// --- The frame ---
	void Receive();
	void Publish();
	void HandleStall(double inMissedSeconds);
	// Queues a call until everything received in this frame has been applied.
	void CallLater(std::function<void()> inCall) { m_Later.push_back(std::move(inCall)); }

	static BitWriter StartMessage(MessageKind inKind);

private:
	void HandleMessage(Link& inLink, BitReader& inMessage) override;
	void HandleUnreliable(Link& inLink, BitReader& inPacket, bool inIsNew) override;
	void HandleValue(Link& inLink, EntityId inEntity, const Property& inProperty, const WireValue& inValue) override;
	void WriteCommands(Link& inLink, BitWriter& outPacket) override;
	void ReadCommands(Link& inLink, BitReader& inPacket) override;

	void AdvanceClocks();
	void HandleTransportEvent(const TransportEvent& inEvent);
	void HandleConnected(const TransportEvent& inEvent);
	void RunLaterCalls();
	void SendPackets();
	void EndOldLinks();

	void SayHello(Link& outLink);
	void HandleHello(Link& inLink, BitReader& inMessage);
	void HandleAccepted(Link& inLink, BitReader& inMessage);
	void HandleRefused(Link& inLink, BitReader& inMessage);
	void HandleGoodbye(Link& inLink, BitReader& inMessage);

	void SayGoodbye();
	void SetPhase(Link& outLink, Link::Phase inPhase);
	// For a connection that is lost or has been closed. Its end is announced after this frame's packets.
	void Drop(Link& outLink);
	void AnnounceEnd(Link& outLink);
	void AnnounceConnectFailed();
	std::uint32_t NextConnectionId();

	std::unique_ptr<Transport> m_Transport;
	bool m_IsServer;
	const NetworkSetup& m_Setup;
	std::vector<std::unique_ptr<Link>> m_Links;
	std::vector<Link*> m_OpenLinks;
	EntityReplicator m_Entities;
	EventRouter m_Events;
	SceneSync m_Scenes;

	// On a client.
	EndPoint m_ServerEndPoint;
	TokenHandle m_ConnectToken;
	InterpolationClock m_Clock;

	std::uint32_t m_LastConnectionId = 0;
	double m_TimeLeft = 0.0; // not simulated yet, in seconds
	int m_StepsDue = 0;
	int m_Step = 1;
	int m_LastSecond = 0; // step in which data rates were last counted
	std::vector<std::function<void()>> m_Later;
};

} // namespace engine
