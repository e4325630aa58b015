#pragma once

#include "engine/net/EndPoint.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>

namespace engine
{

// A non-blocking UDP socket.
class UdpSocket
{
public:
	struct Datagram
	{
		EndPoint From;
		std::span<const std::uint8_t> Bytes; // until the next call; empty if it was too large
	};

	UdpSocket();
	~UdpSocket();
	UdpSocket(const UdpSocket&) = delete;
	UdpSocket& operator=(const UdpSocket&) = delete;

	// Binds to all addresses of this machine if it doesn't have the given one.
	bool Bind(const EndPoint& inLocal);
	EndPoint LocalEndPoint() const;

	void Send(const EndPoint& inTo, std::span<const std::uint8_t> inBytes);
	std::uint64_t BytesSent() const { return m_BytesSent; }
	// Returns std::nullopt if nothing has arrived.
	std::optional<Datagram> Receive();

	// Errors that other hosts report (ICMP), such as a closed port. Without this call they are not collected.
	void CollectErrors();
	// Whether a host has reported since the last call that the port is closed. Routers with a temporary failure report
	// other errors.
	bool TakeRefusal();

private:
	int m_File;
	std::uint64_t m_BytesSent = 0;
	std::array<std::uint8_t, 1500> m_Received{};
};

} // namespace engine
