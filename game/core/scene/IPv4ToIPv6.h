#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

// For networks that know only the new addresses.
class IPv4ToIPv6
{
public:
	// None where the old address serves, which is everywhere as long as `getIPv6` converts nothing.
	static std::optional<std::array<std::uint8_t, 16>> GetIPv64(const std::string& inIPv4);
	// A platform that must convert does it here.
	static std::string getIPv6(const std::string& inHost) { return inHost; }
};
