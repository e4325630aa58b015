#include "engine/net/Session.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/EntityRegistry.h"
#include "engine/net/Hitbox.h"
#include "engine/net/NetEntity.h"
#include "engine/net/NetListener.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

constexpr int KIND_BITS = 4;
constexpr double STEP = 1.0 / Network::STEPS_PER_SECOND;
// Rate limit in bytes per second. Players need a twentieth of it; more is an attempt to flood the server.
constexpr int MAX_BYTES_OF_CLIENT = 64 * 1024;

Session* g_Session = nullptr;

} // namespace

Session* Session::Get()
{
	return g_Session;
}

Session::Session(std::unique_ptr<Transport> inTransport, bool inIsServer, const NetworkSetup& inSetup)
    : m_Transport(std::move(inTransport)), m_IsServer(inIsServer), m_Setup(inSetup), m_Entities(*this), m_Events(*this),
      m_Scenes(*this)
{
	g_Session = this;
}

Session::~Session()
{
	SayGoodbye();
	// No callbacks here: the game knows that it ends the network.
	m_OpenLinks.clear();
	for (const std::unique_ptr<Link>& link : m_Links)
	{
		m_Transport->Disconnect(link->Peer());
	}
	m_Entities.RemoveAll();
	EntityRegistry::Reset();
	HitboxHistory::Clear();
	g_Session = nullptr;
}

BitWriter Session::StartMessage(MessageKind inKind)
{
	BitWriter message;
	message.WriteBits(static_cast<std::uint32_t>(inKind), KIND_BITS);
	return message;
}

int Session::ServerFrame() const
{
	// A client displays a moment between two frames.
	return m_IsServer ? m_Step : static_cast<int>(std::lround(m_Clock.Drawn()));
}

// --- The frame ---

void Session::AdvanceClocks()
{
	constexpr int MAX_STEPS = 4;
	m_TimeLeft += Time::UnscaledDelta();
	// Frame times are rounded, so a step may fall short by a rounding error.
	m_StepsDue = static_cast<int>((m_TimeLeft + 1e-4) / STEP);
	m_TimeLeft -= m_StepsDue * STEP;
	// After a long stall, missed steps are skipped.
	m_StepsDue = std::min(m_StepsDue, MAX_STEPS);
	m_Step += m_StepsDue;
	m_Clock.Advance(Time::UnscaledDelta() / STEP);
	if (m_Step - m_LastSecond >= Network::STEPS_PER_SECOND)
	{
		m_LastSecond = m_Step;
		for (const std::unique_ptr<Link>& link : m_Links)
		{
			link->HandleSecond();
			if ((link->Messages().HasOverflowed() || link->IsDeaf()) && !link->IsDropped())
			{
				Log::Information("Closing the connection to " + link->RemoteEndPoint().ToString() +
				                 ": too many unacknowledged messages");
				m_Transport->Disconnect(link->Peer());
				Drop(*link);
			}
		}
	}
}

void Session::HandleStall(double inMissedSeconds)
{
	m_Clock.HandleStall();
	if (m_IsServer)
	{
		// The clients' clocks have run on. Their commands and shots would name frames of the server's future.
		m_Step += static_cast<int>(std::lround(inMissedSeconds / STEP));
		m_Entities.HandleStall();
	}
}

void Session::Receive()
{
	AdvanceClocks();
	m_Events.DispatchOwn();
	if (!m_IsServer && !m_OpenLinks.empty())
	{
		m_Transport->SetIsLoading(m_Scenes.IsLoading(*m_OpenLinks.front()));
	}
	while (const std::optional<TransportEvent> event = m_Transport->Poll())
	{
		HandleTransportEvent(*event);
	}
	RunLaterCalls();
	if (!m_IsServer)
	{
		m_Entities.ShowFrame(m_Clock.Draw());
	}
	for (int i = 0; i < m_StepsDue && m_IsServer; ++i)
	{
		m_Entities.ExecuteCommands();
	}
}

void Session::RunLaterCalls()
{
	// Calls that these queue run in the same frame.
	for (std::size_t i = 0; i < m_Later.size(); ++i)
	{
		const std::function<void()> call = std::move(m_Later[i]);
		call();
	}
	m_Later.clear();
}

void Session::Publish()
{
	// Nothing is sent between two steps. Changes made meanwhile are sent with the next one.
	if (m_StepsDue == 0)
	{
		return;
	}
	for (int i = 0; i < m_StepsDue; ++i)
	{
		m_Entities.Simulate();
	}
	m_Entities.Capture();
	if (m_IsServer)
	{
		HitboxHistory::Record(ServerFrame());
	}
	for (Link* link : m_OpenLinks)
	{
		if (link->Connection()->IsAdmitted())
		{
			m_Entities.SendSpawns(*link);
		}
	}
	m_Events.Distribute();
	for (Link* link : m_OpenLinks)
	{
		m_Entities.SendDespawns(*link);
	}
	SendPackets();
	EndOldLinks();
}

void Session::SendPackets()
{
	// A client that has just connected receives a whole scene at once.
	constexpr int MAX_AT_ONCE = 2;
	for (const std::unique_ptr<Link>& link : m_Links)
	{
		const bool isDue = link->IsDue(m_Step) && !link->IsDropped();
		for (int i = 0; i < MAX_AT_ONCE && isDue && (i == 0 || link->Messages().HasUnsent()); ++i)
		{
			link->Send(*m_Transport, *this, m_Step, ServerFrame());
		}
	}
}

// --- Receiving ---

void Session::HandleTransportEvent(const TransportEvent& inEvent)
{
	const auto found = std::find_if(m_Links.begin(), m_Links.end(), [&](const std::unique_ptr<Link>& inLink) {
		return inLink->Peer() == inEvent.Peer && !inLink->IsDropped();
	});
	Link* link = found != m_Links.end() ? found->get() : nullptr;
	switch (inEvent.What)
	{
	case TransportEvent::Kind::Connected:
		HandleConnected(inEvent);
		break;
	case TransportEvent::Kind::Disconnected:
		link != nullptr ? Drop(*link) : AnnounceConnectFailed();
		break;
	case TransportEvent::Kind::Received:
		if (link == nullptr)
		{
			break;
		}
		try
		{
			if (m_IsServer && link->BytesIn() > MAX_BYTES_OF_CLIENT)
			{
				throw PacketError("too much data: " + std::to_string(link->BytesIn()) + " bytes in a second");
			}
			link->Read(inEvent.Bytes, *this, ServerFrame());
		}
		catch (const std::exception& error)
		{
			Log::Information("Closing the connection to " + link->RemoteEndPoint().ToString() + ": " + error.what());
			m_Transport->Disconnect(link->Peer());
			Drop(*link);
		}
		break;
	}
}

void Session::HandleConnected(const TransportEvent& inEvent)
{
	Link& link = *m_Links.emplace_back(std::make_unique<Link>(inEvent.Peer, inEvent.From));
	SetPhase(link, Link::Phase::Handshake);
	if (!m_IsServer)
	{
		SayHello(link);
	}
}

void Session::HandleMessage(Link& inLink, BitReader& inMessage)
{
	const auto kind = static_cast<MessageKind>(inMessage.ReadBits(KIND_BITS));
	const bool isOpen = inLink.State() == Link::Phase::Open;
	const bool isGreeting = inLink.State() == Link::Phase::Handshake;
	const bool isForServer = m_IsServer && isOpen;
	const bool isForClient = !m_IsServer && isOpen;
	if (inLink.State() == Link::Phase::Closing)
	{
		return;
	}
	if (kind == MessageKind::Hello && m_IsServer && isGreeting)
	{
		HandleHello(inLink, inMessage);
	}
	else if (kind == MessageKind::Accepted && !m_IsServer && isGreeting)
	{
		HandleAccepted(inLink, inMessage);
	}
	else if (kind == MessageKind::Refused && !m_IsServer && isGreeting)
	{
		HandleRefused(inLink, inMessage);
	}
	else if (kind == MessageKind::Goodbye && isOpen)
	{
		HandleGoodbye(inLink, inMessage);
	}
	else if (kind == MessageKind::LoadScene && isForClient)
	{
		m_Scenes.HandleLoad(inLink, inMessage);
	}
	else if (kind == MessageKind::SceneLoaded && isForServer)
	{
		m_Scenes.HandleLoaded(inLink, inMessage);
	}
	else if (kind == MessageKind::Create && isOpen)
	{
		m_Entities.HandleCreate(inLink, inMessage);
	}
	else if (kind == MessageKind::Detach && isOpen)
	{
		m_Entities.HandleDetach(inLink, inMessage);
	}
	else if (kind == MessageKind::Control && isForClient)
	{
		m_Entities.HandleControl(inMessage);
	}
	else if (kind == MessageKind::Event && isOpen)
	{
		m_Events.Read(inLink, inMessage, Reliability::ReliableOrdered, true);
	}
	else
	{
		throw PacketError("an unexpected message");
	}
}

void Session::HandleUnreliable(Link& inLink, BitReader& inPacket, bool inIsNew)
{
	m_Events.Read(inLink, inPacket, Reliability::Unreliable, inIsNew && inLink.State() == Link::Phase::Open);
}

void Session::HandleValue(Link& inLink, EntityId inEntity, const Property& inProperty, const WireValue& inValue)
{
	m_Entities.HandleValue(inLink, inEntity, inProperty, inValue);
}

void Session::WriteCommands(Link& inLink, BitWriter& outPacket)
{
	m_Entities.WriteCommands(inLink, outPacket);
}

void Session::ReadCommands(Link& inLink, BitReader& inPacket)
{
	if (!m_IsServer)
	{
		m_Clock.HandleArrival(inLink.ArrivedFrame());
	}
	m_Entities.ReadCommands(inLink, inPacket);
}

} // namespace engine
