#pragma once

#include <string>
#include <string_view>

// Shows that a player holds a matchmaking ticket, without showing the ticket: whoever reads along on his line could
// take his seat with it. The server gives him a number that is good for one connection, and he answers with a hash of
// both.
class TicketProof
{
public:
	// Begins like the ticket, with the side; empty without one.
	static std::string Make(const std::string& inTicket, const std::string& inNumber);
	// What a server shows to matchmaking: the number comes from itself, never from the player.
	static std::string WithNonce(const std::string& inProof, const std::string& inNumber);
	static bool Verify(const std::string& inTicket, std::string_view inProofWithNumber);
};
