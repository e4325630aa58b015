// How connections of a session begin and end.

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/NetListener.h"
#include "engine/net/Session.h"

#include <algorithm>

namespace engine
{

void Session::SetPhase(Link& outLink, Link::Phase inPhase)
{
	outLink.SetPhase(inPhase);
	std::erase(m_OpenLinks, &outLink);
	if (inPhase == Link::Phase::Open)
	{
		m_OpenLinks.push_back(&outLink);
	}
	else
	{
		// From now on, despawns are not sent to it.
		m_Entities.Close(outLink);
	}
}

Connection* Session::Server() const
{
	return !m_IsServer && !m_OpenLinks.empty() ? m_OpenLinks.front()->Connection() : nullptr;
}

std::vector<Connection*> Session::Clients() const
{
	std::vector<Connection*> clients;
	for (const Link* link : m_OpenLinks)
	{
		if (m_IsServer)
		{
			clients.push_back(link->Connection());
		}
	}
	return clients;
}

Link* Session::LinkOf(const Connection& inConnection) const
{
	const auto found = std::find_if(m_Links.begin(), m_Links.end(), [&](const std::unique_ptr<Link>& inLink) {
		return inLink->Connection() == &inConnection;
	});
	return found != m_Links.end() ? found->get() : nullptr;
}

bool Session::IsServerSilent() const
{
	constexpr double SILENCE = 0.5;
	return m_OpenLinks.empty() || Time::UnscaledNow() - m_OpenLinks.front()->LastArrival() > SILENCE;
}

// --- Connecting ---

void Session::Connect(const EndPoint& inServer, TokenHandle inToken)
{
	if (m_IsServer || !m_Links.empty())
	{
		throw NetError("only a client that has no connection can connect");
	}
	m_ServerEndPoint = inServer;
	m_ConnectToken = std::move(inToken);
	m_Transport->Connect(inServer);
}

void Session::SayHello(Link& outLink)
{
	const std::string channel = m_Transport->ChannelBinding(outLink.Peer());
	if (const TokenHandle bound = m_ConnectToken != nullptr ? m_ConnectToken->BindTo(channel) : nullptr)
	{
		m_ConnectToken = bound; // Connection::ConnectToken returns what was sent
	}
	BitWriter message = StartMessage(MessageKind::Hello);
	TokenRegistry::Write(message, m_ConnectToken);
	outLink.Messages().Send(message);
}

void Session::HandleHello(Link& inLink, BitReader& inMessage)
{
	if (inLink.Connection() != nullptr)
	{
		throw PacketError("a second hello message");
	}
	const TokenHandle token = TokenRegistry::Read(inMessage);
	inLink.SetConnection(std::make_unique<Connection>(NextConnectionId(), inLink.RemoteEndPoint(), token));
	inLink.Connection()->SetChannelBinding(m_Transport->ChannelBinding(inLink.Peer()));
	CallLater([this, token, client = inLink.RemoteEndPoint()] {
		NetListener::ForEach([&](NetListener& inListener) { inListener.ConnectRequest(client, token); });
		// Refuses the client if no listener has answered.
		Answer(client, false, nullptr);
	});
}

std::uint32_t Session::NextConnectionId()
{
	// Number of possible connection IDs: an entity's ID also contains that of the connection that created it.
	constexpr std::uint32_t IDS = 1u << (32 - ENTITY_NUMBER_BITS);
	const auto isTaken = [&](const std::unique_ptr<Link>& inLink) {
		return inLink->Connection() != nullptr && inLink->Connection()->Id() == m_LastConnectionId;
	};
	do
	{
		m_LastConnectionId = m_LastConnectionId % (IDS - 1) + 1;
	} while (std::any_of(m_Links.begin(), m_Links.end(), isTaken));
	return m_LastConnectionId;
}

void Session::Answer(const EndPoint& inClient, bool inIsAccepted, TokenHandle inToken)
{
	const auto found = std::find_if(m_Links.begin(), m_Links.end(), [&](const std::unique_ptr<Link>& inLink) {
		return inLink->RemoteEndPoint() == inClient && !inLink->IsDropped() &&
		       inLink->State() == Link::Phase::Handshake && inLink->Connection() != nullptr;
	});
	if (!m_IsServer || found == m_Links.end())
	{
		return;
	}
	Link& link = **found;
	BitWriter message = StartMessage(inIsAccepted ? MessageKind::Accepted : MessageKind::Refused);
	if (!inIsAccepted)
	{
		TokenRegistry::Write(message, inToken);
		link.Messages().Send(message);
		link.SetConnection(nullptr);
		SetPhase(link, Link::Phase::Closing);
		return;
	}
	message.WriteInt(static_cast<std::int32_t>(link.Connection()->Id()));
	TokenRegistry::Write(message, inToken);
	link.Messages().Send(message);
	link.Connection()->SetAcceptToken(std::move(inToken));
	SetPhase(link, Link::Phase::Open);
	m_Scenes.Greet(link);
	CallLater([client = Ref<Connection>(link.Connection())] {
		if (client)
		{
			NetListener::ForEach([&](NetListener& inListener) { inListener.Connected(*client); });
		}
	});
}

void Session::HandleAccepted(Link& inLink, BitReader& inMessage)
{
	const auto id = static_cast<std::uint32_t>(inMessage.ReadInt());
	const TokenHandle token = TokenRegistry::Read(inMessage);
	inLink.SetConnection(std::make_unique<Connection>(id, inLink.RemoteEndPoint(), m_ConnectToken));
	inLink.Connection()->SetAcceptToken(token);
	SetPhase(inLink, Link::Phase::Open);
	m_Entities.Open(inLink);
	CallLater([server = Ref<Connection>(inLink.Connection())] {
		if (server)
		{
			NetListener::ForEach([&](NetListener& inListener) { inListener.Connected(*server); });
		}
	});
}

void Session::HandleRefused(Link& inLink, BitReader& inMessage)
{
	const TokenHandle token = TokenRegistry::Read(inMessage);
	m_Transport->Disconnect(inLink.Peer());
	// Closing first, so that the refusal is not reported as a failure to connect.
	SetPhase(inLink, Link::Phase::Closing);
	Drop(inLink);
	CallLater([this, token] {
		NetListener::ForEach([&](NetListener& inListener) { inListener.ConnectRefused(m_ServerEndPoint, token); });
	});
}

// --- Disconnecting ---

void Session::Disconnect(const Connection& inConnection, TokenHandle inToken)
{
	Link* link = LinkOf(inConnection);
	if (link == nullptr || link->State() != Link::Phase::Open)
	{
		return;
	}
	m_Events.DistributeEarly(*link);
	BitWriter message = StartMessage(MessageKind::Goodbye);
	TokenRegistry::Write(message, inToken);
	link->Messages().Send(message);
	link->Connection()->SetDisconnectToken(std::move(inToken));
	SetPhase(*link, Link::Phase::Closing);
}

void Session::HandleGoodbye(Link& inLink, BitReader& inMessage)
{
	inLink.Connection()->SetDisconnectToken(TokenRegistry::Read(inMessage));
	m_Transport->Disconnect(inLink.Peer());
	Drop(inLink);
}

// For the end of the session, when lost packets can't be sent again. So the message is repeated.
void Session::SayGoodbye()
{
	constexpr int TIMES = 3;
	for (const std::unique_ptr<Link>& link : m_Links)
	{
		// A client says goodbye during the handshake, too: the server may have accepted it already.
		if (link->IsDropped() || (link->State() != Link::Phase::Open && m_IsServer))
		{
			continue;
		}
		BitWriter message = StartMessage(MessageKind::Goodbye);
		TokenRegistry::Write(message, nullptr);
		const std::uint32_t number = link->Messages().Send(message);
		for (int i = 0; i < TIMES; ++i)
		{
			link->Messages().HandleLost(number);
			link->Send(*m_Transport, *this, m_Step, ServerFrame());
		}
	}
}

void Session::Drop(Link& outLink)
{
	if (outLink.IsDropped())
	{
		return;
	}
	const bool wasGreeting = outLink.State() == Link::Phase::Handshake;
	const bool wasAccepted = outLink.Connection() != nullptr && !wasGreeting;
	SetPhase(outLink, Link::Phase::Closing);
	outLink.MarkDropped();
	CallLater([this, link = &outLink, wasAccepted] {
		if (wasAccepted)
		{
			AnnounceEnd(*link);
		}
		std::erase_if(m_Links, [&](const std::unique_ptr<Link>& inLink) { return inLink.get() == link; });
		m_Clock.Reset();
	});
	if (wasGreeting)
	{
		AnnounceConnectFailed();
	}
}

void Session::AnnounceEnd(Link& outLink)
{
	NetListener::ForEach([&](NetListener& inListener) { inListener.Disconnected(*outLink.Connection()); });
	m_Entities.HandleEnd(outLink.Connection());
}

void Session::AnnounceConnectFailed()
{
	if (!m_IsServer)
	{
		// Called once the link is removed, so that a listener can try again immediately.
		CallLater([this] {
			NetListener::ForEach([&](NetListener& inListener) { inListener.ConnectFailed(m_ServerEndPoint); });
		});
	}
}

void Session::EndOldLinks()
{
	constexpr double HANDSHAKE_SECONDS = 10.0;
	constexpr double CLOSING_SECONDS = 2.0;
	for (const std::unique_ptr<Link>& link : m_Links)
	{
		const double age = Time::UnscaledNow() - link->PhaseSince();
		const bool isClosed =
		    link->State() == Link::Phase::Closing && (link->Messages().IsIdle() || age > CLOSING_SECONDS);
		const bool isMute = link->State() == Link::Phase::Handshake && age > HANDSHAKE_SECONDS;
		if ((isClosed || isMute) && !link->IsDropped())
		{
			m_Transport->Disconnect(link->Peer());
			Drop(*link);
		}
	}
}

} // namespace engine
