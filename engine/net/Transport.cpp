#include "engine/net/Transport.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/ConnectChallenge.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <utility>

#include <enet/enet.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <linux/errqueue.h>

namespace engine
{

namespace
{

constexpr enet_uint32 PING_MILLISECONDS = 1000;
constexpr enet_uint32 CLIENT_TIMEOUT = 12000; // milliseconds until a silent peer may be dropped
// CLIENT_TIMEOUT after the peer's host has reported that the port is closed.
constexpr enet_uint32 UNREACHABLE_TIMEOUT = 3000;
// A client's timeout for its server. Servers send all the time, but connections do break off for some seconds.
constexpr enet_uint32 SERVER_TIMEOUT = 10000;
// SERVER_TIMEOUT while a scene is being loaded.
constexpr enet_uint32 LOADING_TIMEOUT = 30000;
// Slots per IP address. Whole schools may share one, but a single host can't take all slots.
constexpr std::size_t MAX_PEERS_PER_ADDRESS = 24;
// More peers than any match has: probably a flood from several addresses. Then the limit per address drops.
constexpr std::ptrdiff_t FLOOD_PEERS = 64;
constexpr std::size_t MAX_PEERS_PER_ADDRESS_IN_FLOOD = 4;

bool g_FollowsGameTime = false;

// Replaces ENet's wall clock, which would time out connections when it is set.
void SetEnetTime()
{
	const double now = g_FollowsGameTime ? Time::UnscaledNow() : Time::Real();
	enet_time_set(static_cast<enet_uint32>(static_cast<std::uint64_t>(now * 1000.0)));
}

// Whether this machine has the address. Binding alone doesn't tell: net.ipv4.ip_nonlocal_bind allows any address. But
// the routing table only lets datagrams leave from the machine's own ones.
bool IsOwnAddress(const ENetAddress& inAddress)
{
	const ENetAddress local{inAddress.host, 0};
	const ENetSocket probe = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
	const bool isOwn = enet_socket_bind(probe, &local) == 0 && enet_socket_connect(probe, &inAddress) == 0;
	enet_socket_destroy(probe);
	return isOwn;
}

class EnetTransport final : public Transport
{
public:
	EnetTransport(const EndPoint& inLocal, int inMaxPeers, bool inIsServer)
	    : m_MaxPeers(static_cast<std::size_t>(inMaxPeers)), m_IsServer(inIsServer)
	{
		ENetAddress address{ENET_NET_TO_HOST_32(ENET_HOST_ANY), inLocal.Port};
		address.host = ENET_HOST_TO_NET_32(inLocal.Address);
		if (!IsOwnAddress(address))
		{
			// It belongs to a router in front of this machine.
			address.host = ENET_HOST_ANY;
		}
		const bool isBound = inIsServer || inLocal.Port != 0 || inLocal.Address != 0;
		m_Host = enet_host_create(isBound ? &address : nullptr, m_MaxPeers, 1, 0, 0);
		if (m_Host != nullptr)
		{
			// Rejects packets larger than any that a peer sends.
			m_Host->maximumPacketSize = MAX_DATAGRAM;
			m_Host->maximumWaitingData = 64 * MAX_DATAGRAM;
			// The checksum contains a number that only the two peers know, so packets with a forged sender address
			// can't end a connection.
			m_Host->checksum = enet_crc32;
			m_Host->intercept = &EnetTransport::InterceptDatagram;
			if (!inIsServer)
			{
				constexpr int YES = 1;
				setsockopt(m_Host->socket, IPPROTO_IP, IP_RECVERR, &YES, sizeof(YES));
			}
		}
	}
	~EnetTransport() override
	{
		if (m_Host != nullptr)
		{
			enet_host_flush(m_Host);
			m_Host->peerCount = m_MaxPeers;
			enet_host_destroy(m_Host);
		}
	}

	bool IsOpen() const { return m_Host != nullptr; }

	std::optional<TransportEvent> Poll() override
	{
		if (m_Reads == 0)
		{
			SetEnetTime();
			FitPeerCount();
			LimitHandshakes();
			if (!m_IsServer)
			{
				HandleNetworkErrors();
			}
		}
		ENetEvent event;
		while (enet_host_check_events(m_Host, &event) <= 0)
		{
			// ENet stops reading at an empty or oversized datagram. Without this loop, an attacker could use those to
			// hold up the packets of the players.
			if (m_Reads == MAX_READS || (m_Reads > 0 && !HasMore()))
			{
				m_Reads = 0;
				return m_IsServer ? std::nullopt : GiveUpSilentServer();
			}
			++m_Reads;
			s_Reading = this;
			if (enet_host_service(m_Host, &event, 0) > 0)
			{
				break;
			}
			ConnectWithCookie();
		}
		TransportEvent taken;
		taken.Peer = static_cast<int>(event.peer - m_Host->peers);
		taken.From = {ENET_NET_TO_HOST_32(event.peer->address.host), event.peer->address.port, std::nullopt};
		switch (event.type)
		{
		case ENET_EVENT_TYPE_CONNECT:
			taken.What = TransportEvent::Kind::Connected;
			SetTimeout(*event.peer);
			// Disables ENet's throttling on slow connections, which drops packets: a Link relies on each one being
			// sent.
			enet_peer_ping_interval(event.peer, PING_MILLISECONDS);
			enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
			                             ENET_PEER_PACKET_THROTTLE_SCALE, 0);
			break;
		case ENET_EVENT_TYPE_RECEIVE:
			if (event.peer->timeoutMaximum == UNREACHABLE_TIMEOUT)
			{
				SetTimeout(*event.peer);
			}
			if (event.peer->earliestTimeout != 0)
			{
				RetransmitSoon(*event.peer);
			}
			taken.Bytes.assign(event.packet->data, event.packet->data + event.packet->dataLength);
			enet_packet_destroy(event.packet);
			break;
		default:
			taken.What = TransportEvent::Kind::Disconnected;
			break;
		}
		return taken;
	}

	void Connect(const EndPoint& inServer) override
	{
		const ENetAddress address{ENET_HOST_TO_NET_32(inServer.Address), inServer.Port};
		enet_host_connect(m_Host, &address, 1, 0);
		m_CookiesLeft = MAX_COOKIES;
		m_ServerTimeout = SERVER_TIMEOUT;
	}

	void Send(int inPeer, std::span<const std::uint8_t> inBytes) override
	{
		ENetPacket* packet = enet_packet_create(inBytes.data(), inBytes.size(), ENET_PACKET_FLAG_UNSEQUENCED);
		if (enet_peer_send(&m_Host->peers[inPeer], 0, packet) < 0)
		{
			enet_packet_destroy(packet);
		}
	}

	void Flush() override
	{
		SetEnetTime();
		enet_host_flush(m_Host);
	}

	void Disconnect(int inPeer) override
	{
		SetEnetTime();
		enet_host_flush(m_Host);
		enet_peer_disconnect_now(&m_Host->peers[inPeer], 0);
	}

	void SetIsLoading(bool inIsLoading) override { m_ServerTimeout = inIsLoading ? LOADING_TIMEOUT : SERVER_TIMEOUT; }

	EndPoint LocalEndPoint() const override
	{
		ENetAddress address{};
		enet_socket_get_address(m_Host->socket, &address);
		return {ENET_NET_TO_HOST_32(address.host), address.port, std::nullopt};
	}

	float RoundTrip(int inPeer) const override
	{
		return static_cast<float>(m_Host->peers[inPeer].roundTripTime) * 0.001f;
	}

	std::uint64_t BytesSent() const override { return m_Host->totalSentData; }

private:
	// Per frame, so that a flood can't stall the match.
	static constexpr int MAX_READS = 1000;

	// Called by ENet for each datagram before it is parsed. Returns true if ENet must not process it.
	static int InterceptDatagram(ENetHost* inHost, ENetEvent*)
	{
		if (s_Reading->m_IsServer)
		{
			return s_Reading->m_ConnectChallenge.Intercept(*inHost);
		}
		const std::optional<std::uint32_t> number = ReadConnectCookie(*inHost);
		s_Reading->m_Number = number ? number : s_Reading->m_Number;
		return number.has_value();
	}

	// Repeats the connect request with the cookie that the server has sent.
	void ConnectWithCookie()
	{
		const std::optional<std::uint32_t> number = std::exchange(m_Number, {});
		if (number && m_CookiesLeft > 0 && m_Host->peers[0].state == ENET_PEER_STATE_CONNECTING)
		{
			--m_CookiesLeft;
			const ENetAddress server = m_Host->peers[0].address;
			enet_peer_reset(&m_Host->peers[0]);
			enet_host_connect(m_Host, &server, 1, *number);
		}
	}

	bool HasMore() const
	{
		enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
		return enet_socket_wait(m_Host->socket, &condition, 0) == 0 && (condition & ENET_SOCKET_WAIT_RECEIVE) != 0;
	}

	// ENet iterates over all slots several times a frame, and a match leaves most of them empty. So it only sees those
	// up to the last one in use, and some spare ones. A client that finds these taken within one frame retries by
	// itself.
	void FitPeerCount()
	{
		constexpr std::size_t SPARE = 8;
		std::size_t taken = m_Host->peerCount;
		while (taken > 0 && m_Host->peers[taken - 1].state == ENET_PEER_STATE_DISCONNECTED)
		{
			--taken;
		}
		const std::ptrdiff_t peers = std::count_if(m_Host->peers, m_Host->peers + taken, [](const ENetPeer& inPeer) {
			return inPeer.state != ENET_PEER_STATE_DISCONNECTED;
		});
		m_Host->peerCount = std::min(taken + SPARE, m_MaxPeers);
		m_Host->duplicatePeers = peers < FLOOD_PEERS ? MAX_PEERS_PER_ADDRESS : MAX_PEERS_PER_ADDRESS_IN_FLOOD;
	}

	// An unfinished handshake would keep its slot for half a minute, so a few dozen of them could lock out all players.
	void LimitHandshakes()
	{
		constexpr int HANDSHAKE_TIMEOUT = 2000;
		for (std::size_t i = 0; i < m_Host->peerCount; ++i)
		{
			if (m_Host->peers[i].state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT)
			{
				enet_peer_timeout(&m_Host->peers[i], 0, HANDSHAKE_TIMEOUT, HANDSHAKE_TIMEOUT);
			}
		}
	}

	void SetTimeout(ENetPeer& outPeer) const
	{
		// A client that loads a map does not respond meanwhile, on a slow machine for many seconds. But it may also be
		// gone, and all others wait for it before their match begins. Clients check the server's timeout themselves.
		enet_peer_timeout(&outPeer, 0, m_IsServer ? CLIENT_TIMEOUT : LOADING_TIMEOUT, 0);
	}

	// A peer that sends is alive, even if its acknowledgements were lost with the connection. ENet would retransmit
	// only after as long as the connection was interrupted, and drop the peer if that got lost as well.
	static void RetransmitSoon(ENetPeer& outPeer)
	{
		// A peer that sends but never acknowledges anything is not a player.
		constexpr enet_uint32 MAX_ACK_AGE = 30000;
		const enet_uint32 now = enet_time_get();
		if (now - outPeer.lastReceiveTime > MAX_ACK_AGE)
		{
			return;
		}
		outPeer.earliestTimeout = 0;
		outPeer.nextTimeout = now;
		ENetList& asked = outPeer.sentReliableCommands;
		for (ENetListIterator i = enet_list_begin(&asked); i != enet_list_end(&asked); i = enet_list_next(i))
		{
			auto& question = *reinterpret_cast<ENetOutgoingCommand*>(i);
			question.roundTripTimeout = std::min(question.roundTripTimeout, PING_MILLISECONDS);
		}
	}

	// Returns an error reported by the network, such as ECONNREFUSED, or std::nullopt if there are no more.
	std::optional<enet_uint32> TakeNetworkError()
	{
		char byte = 0;
		iovec part{&byte, sizeof(byte)};
		alignas(cmsghdr) char notes[256];
		msghdr message{};
		message.msg_iov = &part;
		message.msg_iovlen = 1;
		message.msg_control = notes;
		message.msg_controllen = sizeof(notes);
		if (recvmsg(m_Host->socket, &message, MSG_ERRQUEUE | MSG_DONTWAIT) < 0)
		{
			return std::nullopt;
		}
		for (cmsghdr* note = CMSG_FIRSTHDR(&message); note != nullptr; note = CMSG_NXTHDR(&message, note))
		{
			if (note->cmsg_level == IPPROTO_IP && note->cmsg_type == IP_RECVERR)
			{
				return reinterpret_cast<const sock_extended_err*>(CMSG_DATA(note))->ee_errno;
			}
		}
		return 0;
	}

	// After a server's process has ended, its host reports that the port is closed. Such reports can be forged, so they
	// only shorten the timeout, until the server's next packet. Routers with a temporary failure report other errors.
	void HandleNetworkErrors()
	{
		bool isAnyDead = false;
		while (const std::optional<enet_uint32> error = TakeNetworkError())
		{
			isAnyDead = isAnyDead || *error == ECONNREFUSED;
		}
		for (std::size_t i = 0; isAnyDead && i < m_Host->peerCount; ++i)
		{
			if (m_Host->peers[i].state == ENET_PEER_STATE_CONNECTED)
			{
				enet_peer_timeout(&m_Host->peers[i], 0, UNREACHABLE_TIMEOUT, UNREACHABLE_TIMEOUT);
			}
		}
	}

	// The timeout of the server. ENet checks at longer and longer intervals, and would need 22 seconds.
	std::optional<TransportEvent> GiveUpSilentServer()
	{
		// In milliseconds. Time that the client spends on loading does not count: packets that arrived meanwhile have
		// only been read now.
		constexpr enet_uint32 MAX_FRAME_MILLISECONDS = 250;
		ENetPeer& server = m_Host->peers[0];
		const enet_uint32 now = enet_time_get();
		const enet_uint32 passed = std::min(now - std::exchange(m_LastListened, now), MAX_FRAME_MILLISECONDS);
		const bool hasHeard = std::exchange(m_Heard, m_Host->totalReceivedPackets) != m_Host->totalReceivedPackets;
		m_Silence = hasHeard || server.state != ENET_PEER_STATE_CONNECTED ? 0 : m_Silence + passed;
		if (m_Silence < m_ServerTimeout)
		{
			return std::nullopt;
		}
		m_Silence = 0;
		TransportEvent end;
		end.What = TransportEvent::Kind::Disconnected;
		end.From = {ENET_NET_TO_HOST_32(server.address.host), server.address.port, std::nullopt};
		enet_peer_disconnect_now(&server, 0); // in case the server still receives
		return end;
	}

	std::size_t m_MaxPeers;
	bool m_IsServer;
	ENetHost* m_Host = nullptr;
	int m_Reads = 0; // in this frame
	ConnectChallenge m_ConnectChallenge;
	static inline thread_local EnetTransport* s_Reading = nullptr; // ENet's callback has no user data
	// Only used by clients. A server that keeps asking for cookies is treated like a silent one.
	static constexpr int MAX_COOKIES = 5;
	int m_CookiesLeft = 0;
	std::optional<std::uint32_t> m_Number;
	enet_uint32 m_Heard = 0;
	enet_uint32 m_LastListened = 0;
	enet_uint32 m_Silence = 0;
	enet_uint32 m_ServerTimeout = SERVER_TIMEOUT;
};

} // namespace

void Transport::FollowGameTime()
{
	g_FollowsGameTime = true;
}

std::unique_ptr<Transport> Transport::Open(const EndPoint& inLocal, int inMaxPeers, bool inIsServer)
{
	static const bool isReady = enet_initialize() == 0;
	auto transport = std::make_unique<EnetTransport>(inLocal, inMaxPeers, inIsServer);
	if (!isReady || !transport->IsOpen())
	{
		Log::Error("The network cannot use port " + std::to_string(inLocal.Port) + ": " + std::strerror(errno));
		return nullptr;
	}
	return transport;
}

} // namespace engine
