#pragma once

#include "engine/net/EndPoint.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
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

// Sends and receives UDP datagrams. They may be late or lost, but are never duplicated. Keep-alive packets and timeouts
// detect lost connections.
class Transport
{
public:
	// The maximum size of a datagram in bytes.
	static constexpr int MAX_DATAGRAM = 1200;
	// Bytes that ENet adds to a datagram. IP and UDP headers add another 28, which are not counted.
	static constexpr int OVERHEAD = 14;

	virtual ~Transport() = default;

	virtual std::optional<TransportEvent> Poll() = 0;
	virtual void Connect(const EndPoint& inServer) = 0;
	virtual void Send(int inPeer, std::span<const std::uint8_t> inBytes) = 0;
	// Sends everything immediately.
	virtual void Flush() = 0;
	// Notifies the peer and frees its slot. No event follows.
	virtual void Disconnect(int inPeer) = 0;
	// On a client: sets a longer timeout while it or its server loads a scene, which takes its time on a busy machine.
	virtual void SetIsLoading(bool inIsLoading) = 0;
	virtual EndPoint LocalEndPoint() const = 0;
	// Round-trip time in seconds.
	virtual float RoundTrip(int inPeer) const = 0;
	virtual std::uint64_t BytesSent() const = 0;

	// For processes that run in lockstep: timeouts then count game time. Otherwise a peer that stalls for a moment
	// would be dropped sooner when the match runs fast.
	static void FollowGameTime();
	// Opens a UDP transport. Returns nullptr if the address can't be used.
	static std::unique_ptr<Transport> Open(const EndPoint& inLocal, int inMaxPeers, bool inIsServer);
};

} // namespace engine
