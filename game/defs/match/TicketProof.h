#pragma once

#include <string>
#include <string_view>

// Challenge-response proof that a player holds a matchmaking ticket: the client answers the server's nonce with a hash
// of ticket and nonce. So an eavesdropper never sees the ticket, and can't take the player's slot by a replay attack.
class TicketProof
{
public:
	// The client's response. Starts with the ticket's prefix, which is the side; empty without a ticket.
	static std::string Make(const std::string& inTicket, const std::string& inNumber);
	// The proof that a server passes on to matchmaking. The nonce must be the server's own, never one that the player
	// has sent.
	static std::string WithNonce(const std::string& inProof, const std::string& inNumber);
	static bool Verify(const std::string& inTicket, std::string_view inProofWithNumber);
};
