/*
 * Returns the 16 address bytes only if the input parses and `inet_pton` reads the output of
 * `getIPv6` as IPv6.
 */
#include "game/core/scene/IPv4ToIPv6.h"

#include "engine/net/EndPoint.h"

#include <arpa/inet.h>

std::optional<std::array<std::uint8_t, 16>> IPv4ToIPv6::GetIPv64(const std::string& inIPv4)
{
	// Holds no value until `inet_pton` succeeds.
	std::array<std::uint8_t, 16> address;
	const bool isConverted =
	    engine::EndPoint::ParseAddress(inIPv4) && ::inet_pton(AF_INET6, getIPv6(inIPv4).c_str(), address.data()) == 1;
	return isConverted ? std::optional(address) : std::nullopt;
}
