#include "engine/net/Transport.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/PacketCipher.h"
#include "engine/net/UdpSocket.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <utility>

#include <sodium.h>

namespace engine
{

namespace
{

enum class PacketKind : std::uint8_t
{
	// The handshake, not encrypted.
	Request,
	Challenge, // the server wants its cookie back
	Acceptance,
	// Encrypted. The second byte is the client's slot, which identifies the connection if the client's address changes.
	Contents,
	AddressCheck, // the cookie for a client's new address, and the client's response with the same cookie
	Goodbye
};

// All handshake packets are equally long. Otherwise spoofed requests could be used for amplification attacks.
struct Handshake
{
	PacketKind Kind{};
	std::uint8_t Slot = 0;         // in an acceptance
	PacketCipher::Key ClientKey{}; // a new public key for each connection; only hosts that have seen it can respond
	PacketCipher::Key ServerKey{}; // the server's public key in an acceptance, otherwise the cookie
};

// Timeouts in seconds. Clients send nothing while they load a map, on a slow machine for many seconds. But they may
// also be gone, and all others wait for them before their match begins.
constexpr double CLIENT_TIMEOUT = 20.0;
constexpr double HANDSHAKE_TIMEOUT = 5.0; // until a client's first encrypted packet
// Servers send all the time, but connections do break off for some seconds.
constexpr double SERVER_TIMEOUT = 10.0;
constexpr double LOADING_TIMEOUT = 30.0;    // of the server, while connecting or loading a scene
constexpr double UNREACHABLE_TIMEOUT = 3.0; // of the server, after its host has reported that the port is closed
constexpr double REQUEST_INTERVAL = 0.25;
constexpr double MIN_SILENCE_TO_MOVE = 0.4; // of the server, before a client confirms that its address has changed

// Slots per IP address. Whole schools may share one, but a single host can't take all slots.
constexpr std::ptrdiff_t MAX_PEERS_PER_ADDRESS = 24;
// More peers than any match has: probably a flood from several addresses. Then the limit per address drops.
constexpr std::ptrdiff_t FLOOD_PEERS = 64;
constexpr std::ptrdiff_t MAX_PEERS_PER_ADDRESS_IN_FLOOD = 4;
// Clients accepted in a frame, because computing the keys takes a tenth of a millisecond. The others ask again.
constexpr int MAX_NEWCOMERS = 32;
// Per second. Otherwise a few hosts that connect again and again could take the places of all newcomers.
constexpr std::ptrdiff_t MAX_NEWCOMERS_PER_ADDRESS = 16;
// Sent in a frame. In a stronger flood, reading the players' packets matters more than responding to new clients.
constexpr int MAX_CHALLENGES = 256;

bool g_FollowsGameTime = false;

double Now()
{
	return g_FollowsGameTime ? Time::UnscaledNow() : Time::Real();
}

// What both ends have in common.
class UdpTransport : public Transport
{
public:
	explicit UdpTransport(std::unique_ptr<UdpSocket> inSocket) : m_Socket(std::move(inSocket)) {}

	std::optional<TransportEvent> Poll() final
	{
		if (m_Next)
		{
			return std::exchange(m_Next, std::nullopt);
		}
		// Per frame, so that a flood can't stall the match. About as many as the socket's buffer holds: otherwise the
		// players' packets would wait in it for several frames.
		constexpr int MAX_READS = 5000;
		while (m_Reads < MAX_READS)
		{
			const std::optional<UdpSocket::Datagram> datagram = m_Socket->Receive();
			if (!datagram)
			{
				break;
			}
			++m_Reads;
			if (std::optional<TransportEvent> event = HandleDatagram(*datagram))
			{
				return event;
			}
		}
		std::optional<TransportEvent> end = HandleTimeouts();
		m_Reads = end ? m_Reads : 0;
		return end;
	}

	EndPoint LocalEndPoint() const final { return m_Socket->LocalEndPoint(); }
	std::uint64_t BytesSent() const final { return m_Socket->BytesSent(); }

protected:
	virtual std::optional<TransportEvent> HandleHandshake(const EndPoint& inFrom, const Handshake& inHandshake) = 0;
	virtual std::optional<TransportEvent> HandleEncrypted(const EndPoint& inFrom, std::span<const std::uint8_t>) = 0;
	// Called when all datagrams of the frame have been handled, until it returns std::nullopt.
	virtual std::optional<TransportEvent> HandleTimeouts() = 0;

	UdpSocket& Socket() { return *m_Socket; }
	void SendHandshake(const EndPoint& inTo, const Handshake& inHandshake)
	{
		m_Socket->Send(inTo, {reinterpret_cast<const std::uint8_t*>(&inHandshake), sizeof(inHandshake)});
	}
	void SendEncrypted(const EndPoint& inTo, PacketKind inKind, std::uint8_t inSlot, PacketCipher& outCipher,
	                   std::span<const std::uint8_t> inContents)
	{
		m_Packet.assign({static_cast<std::uint8_t>(inKind), inSlot});
		outCipher.Seal(inContents, m_Packet);
		m_Socket->Send(inTo, m_Packet);
	}
	// The event that follows the returned one.
	void SetNext(TransportEvent inEvent) { m_Next = std::move(inEvent); }

private:
	std::optional<TransportEvent> HandleDatagram(const UdpSocket::Datagram& inDatagram)
	{
		const std::span<const std::uint8_t> bytes = inDatagram.Bytes;
		if (bytes.size() < PacketCipher::OVERHEAD)
		{
			return std::nullopt;
		}
		if (bytes[0] > static_cast<std::uint8_t>(PacketKind::Acceptance))
		{
			return HandleEncrypted(inDatagram.From, bytes);
		}
		Handshake handshake;
		if (bytes.size() != sizeof(handshake))
		{
			return std::nullopt;
		}
		std::memcpy(&handshake, bytes.data(), sizeof(handshake));
		return HandleHandshake(inDatagram.From, handshake);
	}

	std::unique_ptr<UdpSocket> m_Socket;
	std::vector<std::uint8_t> m_Packet; // reused, to save allocations
	std::optional<TransportEvent> m_Next;
	int m_Reads = 0; // in this frame
};

class ServerTransport final : public UdpTransport
{
public:
	ServerTransport(std::unique_ptr<UdpSocket> inSocket, int inMaxPeers)
	    : UdpTransport(std::move(inSocket)), m_MaxPeers(static_cast<std::size_t>(inMaxPeers))
	{
		randombytes_buf(m_CookieKey.data(), m_CookieKey.size());
	}

	void Connect(const EndPoint&) override {}
	void SetIsLoading(bool) override {}

	void Send(int inPeer, std::span<const std::uint8_t> inBytes) override
	{
		if (Peer* peer = Find(inPeer))
		{
			SendTo(peer->Address, *peer, PacketKind::Contents, inBytes);
		}
	}

	void Disconnect(int inPeer) override
	{
		if (Peer* peer = Find(inPeer))
		{
			SendTo(peer->Address, *peer, PacketKind::Goodbye, {});
			Free(*peer);
		}
	}

	std::string ChannelBinding(int inPeer) const override
	{
		const Peer* peer = Find(inPeer);
		return peer != nullptr ? peer->Cipher.ChannelBinding() : std::string();
	}

private:
	struct Peer
	{
		std::uint8_t Slot;
		EndPoint Address;
		PacketCipher Cipher;
		PacketCipher::Key ClientKey; // the public keys
		PacketCipher::Key ServerKey;
		double LastArrival = 0.0;
		double NextAddressCheck = 0.0;
		bool IsConnected = false; // it has sent an encrypted packet, so it has the keys
	};

	// A client that was accepted.
	struct Newcomer
	{
		std::uint32_t Address;
		double Arrival;
	};

	// Returns nullptr if the slot is free.
	const Peer* Find(int inSlot) const
	{
		const auto slot = static_cast<std::size_t>(inSlot);
		return slot < m_Peers.size() && m_Peers[slot] ? &*m_Peers[slot] : nullptr;
	}
	Peer* Find(int inSlot) { return const_cast<Peer*>(std::as_const(*this).Find(inSlot)); }
	void Free(const Peer& inPeer) { m_Peers[inPeer.Slot].reset(); }

	static bool IsTaken(const std::optional<Peer>& inPeer) { return inPeer.has_value(); }
	// Whether all slots that one IP address may have are taken.
	bool HasReachedLimit(std::uint32_t inAddress) const
	{
		const auto isFromThere = [&](const std::optional<Peer>& inPeer) {
			return inPeer && inPeer->Address.Address == inAddress;
		};
		const bool isFlood = std::ranges::count_if(m_Peers, IsTaken) >= FLOOD_PEERS;
		return std::ranges::count_if(m_Peers, isFromThere) >=
		       (isFlood ? MAX_PEERS_PER_ADDRESS_IN_FLOOD : MAX_PEERS_PER_ADDRESS);
	}

	static TransportEvent EventOf(const Peer& inPeer, TransportEvent::Kind inWhat)
	{
		return {inWhat, inPeer.Slot, inPeer.Address, {}};
	}

	void SendTo(const EndPoint& inAddress, Peer& outPeer, PacketKind inKind, std::span<const std::uint8_t> inContents)
	{
		SendEncrypted(inAddress, inKind, outPeer.Slot, outPeer.Cipher, inContents);
	}

	// --- The handshake ---

	// Stateless connect cookie: a hash of the client's address, which only a host at this address receives.
	PacketCipher::Key CookieFor(const EndPoint& inClient, const PacketCipher::Key& inClientKey) const
	{
		constexpr double LIFETIME = 60.0;
		const std::uint64_t words[] = {inClient.Address, inClient.Port, static_cast<std::uint64_t>(Now() / LIFETIME)};
		std::array<std::uint8_t, sizeof(words) + sizeof(inClientKey)> content;
		std::memcpy(content.data(), words, sizeof(words));
		std::memcpy(content.data() + sizeof(words), inClientKey.data(), sizeof(inClientKey));
		PacketCipher::Key cookie;
		crypto_generichash(cookie.data(), cookie.size(), content.data(), content.size(), m_CookieKey.data(),
		                   m_CookieKey.size());
		return cookie;
	}

	// A client gets a slot only after sending back the cookie. Otherwise spoofed addresses could take all slots.
	std::optional<TransportEvent> HandleHandshake(const EndPoint& inFrom, const Handshake& inRequest) override
	{
		if (inRequest.Kind != PacketKind::Request)
		{
			return std::nullopt;
		}
		const PacketCipher::Key cookie = CookieFor(inFrom, inRequest.ClientKey);
		if (sodium_memcmp(cookie.data(), inRequest.ServerKey.data(), cookie.size()) != 0)
		{
			if (++m_ChallengesInFrame <= MAX_CHALLENGES)
			{
				SendHandshake(inFrom, {PacketKind::Challenge, 0, inRequest.ClientKey, cookie});
			}
			return std::nullopt;
		}
		// The client repeats its request if the acceptance got lost.
		const auto known = std::ranges::find_if(m_Peers, [&](const std::optional<Peer>& inPeer) {
			return inPeer && inPeer->ClientKey == inRequest.ClientKey && inPeer->Address == inFrom;
		});
		const Peer* peer = known != m_Peers.end() ? &**known : Add(inFrom, inRequest.ClientKey);
		if (peer != nullptr)
		{
			SendHandshake(inFrom, {PacketKind::Acceptance, peer->Slot, peer->ClientKey, peer->ServerKey});
		}
		return std::nullopt;
	}

	// Returns nullptr if there is no slot for this client.
	const Peer* Add(const EndPoint& inFrom, const PacketCipher::Key& inClientKey)
	{
		const std::ptrdiff_t newcomers = std::ranges::count(m_Newcomers, inFrom.Address, &Newcomer::Address);
		if (static_cast<std::size_t>(std::ranges::count_if(m_Peers, IsTaken)) == m_MaxPeers ||
		    HasReachedLimit(inFrom.Address) || m_NewcomersInFrame == MAX_NEWCOMERS ||
		    newcomers == MAX_NEWCOMERS_PER_ADDRESS)
		{
			return nullptr;
		}
		m_Newcomers.push_back({inFrom.Address, Now()});
		++m_NewcomersInFrame;
		const KeyExchange exchange;
		std::optional<PacketCipher> cipher = exchange.Finish(inClientKey, true);
		if (!cipher)
		{
			return nullptr;
		}
		const auto slot = std::ranges::find_if_not(m_Peers, IsTaken) - m_Peers.begin();
		m_Peers.resize(std::max(m_Peers.size(), static_cast<std::size_t>(slot + 1)));
		return &m_Peers[static_cast<std::size_t>(slot)].emplace(Peer{
		    static_cast<std::uint8_t>(slot), inFrom, std::move(*cipher), inClientKey, exchange.PublicKey(), Now()});
	}

	// --- Connected clients ---

	std::optional<TransportEvent> HandleEncrypted(const EndPoint& inFrom,
	                                              std::span<const std::uint8_t> inPacket) override
	{
		Peer* peer = Find(inPacket[1]);
		std::optional<std::vector<std::uint8_t>> contents =
		    peer != nullptr ? peer->Cipher.Open(inPacket) : std::nullopt;
		if (!contents)
		{
			return std::nullopt;
		}
		const auto kind = static_cast<PacketKind>(inPacket[0]);
		if (inFrom != peer->Address)
		{
			CheckAddress(inFrom, *peer, kind, *contents);
		}
		if (kind != PacketKind::Contents && kind != PacketKind::Goodbye)
		{
			return std::nullopt;
		}
		peer->LastArrival = Now();
		const bool isGoodbye = kind == PacketKind::Goodbye;
		TransportEvent connected = EventOf(*peer, TransportEvent::Kind::Connected);
		TransportEvent event =
		    EventOf(*peer, isGoodbye ? TransportEvent::Kind::Disconnected : TransportEvent::Kind::Received);
		event.Bytes = std::move(*contents);
		const bool isNew = !std::exchange(peer->IsConnected, true);
		if (isGoodbye)
		{
			Free(*peer);
		}
		if (isNew)
		{
			SetNext(std::move(event));
			return connected;
		}
		return event;
	}

	// A phone that leaves the Wi-Fi, or a restarted router, continues from another address. The client must prove that
	// it receives there. Otherwise it could direct the server's packets at any host.
	void CheckAddress(const EndPoint& inFrom, Peer& outPeer, PacketKind inKind,
	                  std::span<const std::uint8_t> inContents)
	{
		const PacketCipher::Key cookie = CookieFor(inFrom, outPeer.ClientKey);
		if (inKind == PacketKind::AddressCheck)
		{
			const bool isProven = inContents.size() == cookie.size() &&
			                      sodium_memcmp(inContents.data(), cookie.data(), cookie.size()) == 0;
			// Otherwise a host could take all slots by moving its connections to a second address.
			const bool hasRoom = inFrom.Address == outPeer.Address.Address || !HasReachedLimit(inFrom.Address);
			outPeer.Address = isProven && hasRoom ? inFrom : outPeer.Address;
		}
		else if (Now() >= outPeer.NextAddressCheck)
		{
			// A check may be longer than the packet, so sending one for each would allow amplification.
			outPeer.NextAddressCheck = Now() + REQUEST_INTERVAL;
			SendTo(inFrom, outPeer, PacketKind::AddressCheck, cookie);
		}
	}

	std::optional<TransportEvent> HandleTimeouts() override
	{
		const double now = Now();
		for (std::optional<Peer>& peer : m_Peers)
		{
			if (peer && now - peer->LastArrival > (peer->IsConnected ? CLIENT_TIMEOUT : HANDSHAKE_TIMEOUT))
			{
				const TransportEvent event = EventOf(*peer, TransportEvent::Kind::Disconnected);
				const bool isKnown = peer->IsConnected;
				peer.reset();
				if (isKnown)
				{
					return event;
				}
			}
		}
		std::erase_if(m_Newcomers, [&](const Newcomer& inNewcomer) { return now - inNewcomer.Arrival >= 1.0; });
		m_NewcomersInFrame = 0;
		m_ChallengesInFrame = 0;
		return std::nullopt;
	}

	PacketCipher::Key m_CookieKey{};
	std::size_t m_MaxPeers;
	std::vector<std::optional<Peer>> m_Peers; // by slot
	std::vector<Newcomer> m_Newcomers;        // of the last second
	int m_NewcomersInFrame = 0;
	int m_ChallengesInFrame = 0;
};

class ClientTransport final : public UdpTransport
{
public:
	explicit ClientTransport(std::unique_ptr<UdpSocket> inSocket) : UdpTransport(std::move(inSocket))
	{
		Socket().CollectErrors();
	}

	void Connect(const EndPoint& inServer) override
	{
		m_Address = inServer;
		m_Server.reset();
		m_KeyExchange.emplace();
		m_Cookie = {};
		m_NextRequest = 0.0;
		m_IsLoading = false;
		HandleLifeSign();
	}

	void Send(int, std::span<const std::uint8_t> inBytes) override { SendToServer(PacketKind::Contents, inBytes); }

	void Disconnect(int) override
	{
		SendToServer(PacketKind::Goodbye, {});
		m_Server.reset();
	}

	void SetIsLoading(bool inIsLoading) override { m_IsLoading = inIsLoading; }
	std::string ChannelBinding(int) const override { return m_Server ? m_Server->Cipher.ChannelBinding() : ""; }

private:
	struct Server
	{
		PacketCipher Cipher;
		std::uint8_t Slot; // the client's
	};

	void SendToServer(PacketKind inKind, std::span<const std::uint8_t> inContents)
	{
		if (m_Server)
		{
			SendEncrypted(m_Address, inKind, m_Server->Slot, m_Server->Cipher, inContents);
		}
	}

	std::optional<TransportEvent> HandleHandshake(const EndPoint&, const Handshake& inAnswer) override
	{
		if (!m_KeyExchange || inAnswer.ClientKey != m_KeyExchange->PublicKey())
		{
			return std::nullopt;
		}
		if (inAnswer.Kind == PacketKind::Challenge)
		{
			m_Cookie = inAnswer.ServerKey;
			m_NextRequest = 0.0;
			return std::nullopt;
		}
		std::optional<PacketCipher> cipher = m_KeyExchange->Finish(inAnswer.ServerKey, false);
		if (inAnswer.Kind != PacketKind::Acceptance || !cipher)
		{
			return std::nullopt;
		}
		m_Server.emplace(Server{std::move(*cipher), inAnswer.Slot});
		m_KeyExchange.reset();
		HandleLifeSign();
		return TransportEvent{TransportEvent::Kind::Connected, 0, m_Address, {}};
	}

	std::optional<TransportEvent> HandleEncrypted(const EndPoint&, std::span<const std::uint8_t> inPacket) override
	{
		std::optional<std::vector<std::uint8_t>> contents = m_Server ? m_Server->Cipher.Open(inPacket) : std::nullopt;
		if (!contents)
		{
			return std::nullopt;
		}
		switch (static_cast<PacketKind>(inPacket[0]))
		{
		case PacketKind::Contents:
			HandleLifeSign();
			return TransportEvent{TransportEvent::Kind::Received, 0, m_Address, std::move(*contents)};
		case PacketKind::AddressCheck:
			// While the server's packets still arrive, the address has not changed: an attacker forwards the client's
			// packets, to become the one who receives the server's.
			if (m_Silence > MIN_SILENCE_TO_MOVE)
			{
				SendToServer(PacketKind::AddressCheck, *contents);
			}
			return std::nullopt;
		case PacketKind::Goodbye:
			m_Server.reset();
			return TransportEvent{TransportEvent::Kind::Disconnected, 0, m_Address, {}};
		default:
			return std::nullopt;
		}
	}

	void HandleLifeSign()
	{
		m_Silence = 0.0;
		m_IsUnreachable = false;
	}

	std::optional<TransportEvent> HandleTimeouts() override
	{
		// Time that the client spends on loading does not count: packets that arrived meanwhile have only been read
		// now.
		constexpr double MAX_FRAME = 0.25;
		const double now = Now();
		m_Silence += std::min(now - std::exchange(m_LastListened, now), MAX_FRAME);
		// After a server's process has ended, its host reports that the port is closed. Such reports can be forged, so
		// they only shorten the timeout, until the server's next packet.
		m_IsUnreachable = Socket().TakeRefusal() || m_IsUnreachable;
		const double timeout = m_IsLoading || m_KeyExchange ? LOADING_TIMEOUT
		                       : m_IsUnreachable            ? UNREACHABLE_TIMEOUT
		                                                    : SERVER_TIMEOUT;
		if ((m_Server || m_KeyExchange) && m_Silence > timeout)
		{
			Disconnect(0); // in case the server still receives
			m_KeyExchange.reset();
			return TransportEvent{TransportEvent::Kind::Disconnected, 0, m_Address, {}};
		}
		if (m_KeyExchange && now >= m_NextRequest)
		{
			m_NextRequest = now + REQUEST_INTERVAL;
			SendHandshake(m_Address, {PacketKind::Request, 0, m_KeyExchange->PublicKey(), m_Cookie});
		}
		return std::nullopt;
	}

	EndPoint m_Address; // the server's
	std::optional<Server> m_Server;
	std::optional<KeyExchange> m_KeyExchange; // while connecting
	PacketCipher::Key m_Cookie{};
	double m_NextRequest = 0.0;
	double m_LastListened = 0.0;
	double m_Silence = 0.0;
	bool m_IsLoading = false;
	bool m_IsUnreachable = false;
};

} // namespace

void Transport::FollowGameTime()
{
	g_FollowsGameTime = true;
}

std::unique_ptr<Transport> Transport::Open(const EndPoint& inLocal, int inMaxPeers, bool inIsServer)
{
	auto socket = std::make_unique<UdpSocket>();
	if (sodium_init() < 0 || !socket->Bind(inLocal))
	{
		Log::Error("The network cannot use port " + std::to_string(inLocal.Port) + ": " + std::strerror(errno));
		return nullptr;
	}
	if (inIsServer)
	{
		return std::make_unique<ServerTransport>(std::move(socket), inMaxPeers);
	}
	return std::make_unique<ClientTransport>(std::move(socket));
}

} // namespace engine
