#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include <enet/enet.h>

namespace engine
{

// Looks at the first words of those who want to connect. They get a number for an answer, and a place once they have
// sent it back. Otherwise anybody could take all places under addresses that are not his.
class ConnectChallenge
{
public:
	ConnectChallenge();
	// Whether nobody else has to look at what the host has just received.
	bool DealsWith(ENetHost& outHost) const;

private:
	std::uint32_t CookieFor(const ENetAddress& inCaller) const;

	std::array<unsigned char, 16> m_Secret{};
};

// On a client: what the doorman wants to have back, if that is what has just come in.
std::optional<std::uint32_t> ReadConnectCookie(const ENetHost& inHost);

} // namespace engine
