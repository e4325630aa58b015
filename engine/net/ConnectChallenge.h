#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include <enet/enet.h>

namespace engine
{

// Stateless connect cookie: a client gets a slot only after sending back a hash of its address. Otherwise spoofed
// addresses could take all slots. The cookie is shorter than the request, which prevents amplification attacks.
class ConnectChallenge
{
public:
	ConnectChallenge();
	// Filters the packet that the host has just received. Returns true if ENet must not process it.
	bool Intercept(ENetHost& outHost) const;

private:
	std::uint32_t CookieFor(const ENetAddress& inCaller) const;

	std::array<unsigned char, 16> m_Secret{};
};

// On a client: returns the cookie that the server wants back, if the packet just received contains one.
std::optional<std::uint32_t> ReadConnectCookie(const ENetHost& inHost);

} // namespace engine
