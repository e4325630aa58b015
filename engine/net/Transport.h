#pragma once

#include "engine/net/EndPoint.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine
{

// What came in from a peer, or became of it.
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

// Carries datagrams between this process and its peers. Each arrives at most once, maybe late, maybe never.
class Transport
{
public:
	// The most that one datagram holds.
	static constexpr int MAX_DATAGRAM = 1200;
	// What the transport and the addresses around it add to a datagram.
	static constexpr int OVERHEAD = 14;

	virtual ~Transport() = default;

	virtual std::optional<TransportEvent> Poll() = 0;
	virtual void Connect(const EndPoint& inServer) = 0;
	virtual void Send(int inPeer, std::span<const std::uint8_t> inBytes) = 0;
	// Hands everything to the network at once.
	virtual void Flush() = 0;
	// The peer is told, and forgotten here; no event follows.
	virtual void Disconnect(int inPeer) = 0;
	// For a client. While the two get into a scene its server may be silent for long: on a busy machine a map takes its
	// time.
	virtual void SetIsLoading(bool inIsLoading) = 0;
	virtual EndPoint LocalEndPoint() const = 0;
	// Seconds.
	virtual float RoundTrip(int inPeer) const = 0;
	virtual std::uint64_t BytesSent() const = 0;

	// For processes that run their frames by no clock: whatever the transport waits for passes with the game's time.
	// Else a peer that halts for a moment is not given up sooner because the match runs fast.
	static void FollowGameTime();
	// Over UDP. None when the address cannot be had.
	static std::unique_ptr<Transport> Open(const EndPoint& inLocal, int inMaxPeers, bool inIsServer);
};

} // namespace engine
