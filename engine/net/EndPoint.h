#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace engine
{

// The network address of a peer. The transport uses IPv4; the IPv6 address is only stored.
struct EndPoint
{
	std::uint32_t Address = 0; // 127.0.0.1 is 0x7F000001; 0 is any
	std::uint16_t Port = 0;
	std::optional<std::array<std::uint8_t, 16>> Ipv6;

	static constexpr std::uint32_t LOOPBACK = 0x7F000001;

	// Accepts exactly four numbers with dots between them; otherwise returns std::nullopt.
	static std::optional<std::uint32_t> ParseAddress(const std::string& inText);
	static std::string AddressText(std::uint32_t inAddress);
	std::string ToString() const; // "127.0.0.1:27000"

	bool operator==(const EndPoint&) const = default;
};

} // namespace engine
