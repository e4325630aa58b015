#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

// Address conversion for networks that only support IPv6 (NAT64).
class IPv4ToIPv6
{
public:
	// Returns nullopt if the IPv4 address can be used, which is always so as long as `getIPv6` converts nothing.
	static std::optional<std::array<std::uint8_t, 16>> GetIPv64(const std::string& inIPv4);
	// Platforms that need the conversion implement it here.
	static std::string getIPv6(const std::string& inHost) { return inHost; }
};
