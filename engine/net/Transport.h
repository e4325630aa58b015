#pragma once

#include "engine/net/EndPoint.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine
{

// Data received from a peer, or a change of its connection.
struct TransportEvent
{
	enum class Kind
	{
		Connected,
		Disconnected, // also when connecting failed
		Received
	};

	Kind What = Kind::Received;
	int Peer = 0;
	engine::EndPoint From;
	std::vector<std::uint8_t> Bytes;
};

// Sends and receives encrypted datagrams. They may be lost, but never arrive twice or out of order. Timeouts detect
// lost connections, so both ends must send all the time.
class Transport
{
public:
	// Version of the packet format of engine/net. Increase it with each change: builds with different ones can't play
	// together.
	static constexpr int FORMAT = 1;
	// The maximum size of a datagram's contents in bytes.
	static constexpr int MAX_DATAGRAM = 1200;
	// Bytes that the encryption adds. IP and UDP headers add another 28, which are not counted.
	static constexpr int OVERHEAD = 20;

	virtual ~Transport() = default;

	virtual std::optional<TransportEvent> Poll() = 0;
	virtual void Connect(const EndPoint& inServer) = 0;
	virtual void Send(int inPeer, std::span<const std::uint8_t> inBytes) = 0;
	// Notifies the peer and frees its slot. No event follows.
	virtual void Disconnect(int inPeer) = 0;
	// On a client: sets a longer timeout while it or its server loads a scene, which takes its time on a busy machine.
	virtual void SetIsLoading(bool inIsLoading) = 0;
	// Returns a text that is the same on both ends, and different for each connection. With a man in the middle, who
	// has a connection to each of them, the texts differ.
	virtual std::string ChannelBinding(int inPeer) const = 0;
	virtual EndPoint LocalEndPoint() const = 0;
	virtual std::uint64_t BytesSent() const = 0;

	// For processes that run in lockstep: timeouts then count game time. Otherwise a peer that stalls for a moment
	// would be dropped sooner when the match runs fast.
	static void FollowGameTime();
	// Opens a UDP transport. Returns nullptr if the address can't be used.
	static std::unique_ptr<Transport> Open(const EndPoint& inLocal, int inMaxPeers, bool inIsServer);
};

} // namespace engine
