#include "engine/net/ConnectChallenge.h"

#include <cstddef>
#include <cstring>

#include <sodium.h>

namespace engine
{

namespace
{

// The peer ID of packets from clients without a slot. The flags share its field.
constexpr enet_uint16 NO_PEER = ENET_PROTOCOL_MAXIMUM_PEER_ID;
constexpr enet_uint16 HEADER_FLAGS = ENET_PROTOCOL_HEADER_FLAG_MASK | ENET_PROTOCOL_HEADER_SESSION_MASK;

// All flags at once, which ENet never sends.
constexpr enet_uint16 ANSWER = NO_PEER | HEADER_FLAGS;
constexpr std::size_t ANSWER_SIZE = sizeof(ANSWER) + 2 * sizeof(std::uint32_t);

template <class Value>
Value ReadAt(const ENetHost& inHost, std::size_t inPlace)
{
	Value value{};
	std::memcpy(&value, inHost.receivedData + inPlace, sizeof(value));
	return value;
}

enet_uint16 FirstWord(const ENetHost& inHost)
{
	return inHost.receivedDataLength < sizeof(enet_uint16) ? enet_uint16(0)
	                                                       : ENET_NET_TO_HOST_16(ReadAt<enet_uint16>(inHost, 0));
}

bool IsSame(const ENetAddress& inOne, const ENetAddress& inOther)
{
	return inOne.host == inOther.host && inOne.port == inOther.port;
}

} // namespace

ConnectChallenge::ConnectChallenge()
{
	randombytes_buf(m_Secret.data(), m_Secret.size());
}

std::uint32_t ConnectChallenge::CookieFor(const ENetAddress& inCaller) const
{
	static_assert(crypto_shorthash_KEYBYTES == sizeof(m_Secret));
	unsigned char caller[sizeof(inCaller.host) + sizeof(inCaller.port)];
	std::memcpy(caller, &inCaller.host, sizeof(inCaller.host));
	std::memcpy(caller + sizeof(inCaller.host), &inCaller.port, sizeof(inCaller.port));
	unsigned char hash[crypto_shorthash_BYTES];
	crypto_shorthash(hash, caller, sizeof(caller), m_Secret.data());
	std::uint32_t number = 0;
	std::memcpy(&number, hash, sizeof(number));
	return number;
}

bool ConnectChallenge::Intercept(ENetHost& outHost) const
{
	const enet_uint16 first = FirstWord(outHost);
	if ((first & ~HEADER_FLAGS) != NO_PEER)
	{
		return false; // from a connected peer
	}
	const bool hasTime = (first & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME) != 0;
	const std::size_t command =
	    (hasTime ? sizeof(ENetProtocolHeader) : offsetof(ENetProtocolHeader, sentTime)) + sizeof(enet_uint32);
	if (outHost.receivedDataLength < command + sizeof(ENetProtocolConnect))
	{
		return true;
	}
	const auto knock = ReadAt<ENetProtocolConnect>(outHost, command);
	const std::uint32_t number = CookieFor(outHost.receivedAddress);
	if (ENET_NET_TO_HOST_32(knock.data) == number)
	{
		return false;
	}
	// Shorter than the request, so that it can't be used for amplification attacks.
	unsigned char answer[ANSWER_SIZE];
	const enet_uint16 mark = ENET_HOST_TO_NET_16(ANSWER);
	const std::uint32_t id = knock.connectID;
	std::memcpy(answer, &mark, sizeof(mark));
	std::memcpy(answer + sizeof(mark), &id, sizeof(id));
	std::memcpy(answer + sizeof(mark) + sizeof(id), &number, sizeof(number));
	const ENetBuffer buffer{answer, sizeof(answer)};
	enet_socket_send(outHost.socket, &outHost.receivedAddress, &buffer, 1);
	return true;
}

std::optional<std::uint32_t> ReadConnectCookie(const ENetHost& inHost)
{
	// Only the server knows the ID of this attempt, so no other host can make the client start again.
	const ENetPeer& server = inHost.peers[0];
	const bool isExpected = FirstWord(inHost) == ANSWER && inHost.receivedDataLength == ANSWER_SIZE &&
	                        server.state == ENET_PEER_STATE_CONNECTING &&
	                        IsSame(server.address, inHost.receivedAddress) &&
	                        ReadAt<std::uint32_t>(inHost, sizeof(ANSWER)) == server.connectID;
	return isExpected ? std::optional(ReadAt<std::uint32_t>(inHost, sizeof(ANSWER) + sizeof(std::uint32_t)))
	                  : std::nullopt;
}

} // namespace engine
