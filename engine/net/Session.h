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

// What a message is about. The numbers travel.
enum class MessageKind : std::uint8_t
{
	Hello,    // a client presents its token
	Accepted, // its number, and a token
	Refused,
	Goodbye, // one end leaves, with a token
	LoadScene,
	SceneLoaded,
	Create,
	Detach,
	Control,
	Event,
	Number // the server's first word, which the client's token may answer to
};

// A running network: one server with its clients, or one client with its server.
//
// What comes in changes values at once, but calls nobody: the callbacks wait until all packets of the frame are read.
class Session final : private PacketHandler
{
public:
	// None when no network runs.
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
	// On a client that is connected.
	Connection* Server() const;
	std::vector<Connection*> Clients() const;
	const std::vector<Link*>& OpenLinks() const { return m_OpenLinks; }
	Link* LinkOf(const Connection& inConnection) const;
	// On a client: nothing came from the server for so long that sending has no use.
	bool IsServerSilent() const;

	// --- Time ---
	// Counts the simulation steps; never 0 while an entity lives.
	int Step() const { return m_Step; }
	// The one that will tell of what changes now: this frame's, or the next when it lies between two.
	int PublishingStep() const { return m_StepsDue > 0 ? m_Step : m_Step + 1; }
	int ServerFrame() const;

	// --- The frame ---
	void Receive();
	void Publish();
	void HandleStall() { m_Clock.HandleStall(); }
	// After everything that came in this frame has been applied.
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

	void HandleNonce(Link& inLink, BitReader& inMessage);
	void HandleHello(Link& inLink, BitReader& inMessage);
	void HandleAccepted(Link& inLink, BitReader& inMessage);
	void HandleRefused(Link& inLink, BitReader& inMessage);
	void HandleGoodbye(Link& inLink, BitReader& inMessage);

	void SayGoodbye();
	void SetPhase(Link& outLink, Link::Phase inPhase);
	// The line is gone, or no use any more.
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
	double m_TimeLeft = 0.0; // of the last step
	int m_StepsDue = 0;
	int m_Step = 1;
	int m_LastSecond = 0; // the step in which the rates were last counted
	std::vector<std::function<void()>> m_Later;
};

} // namespace engine
