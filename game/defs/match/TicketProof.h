#pragma once

#include <string>
#include <string_view>

// Proof that a player holds a matchmaking ticket: a hash of the ticket and of the connection's channel binding
// (engine::Transport::ChannelBinding). An eavesdropper never sees the ticket, and a man in the middle can't use the
// proof on another connection.
class TicketProof
{
public:
	// What the client sends. Starts with the ticket's prefix, which is the side; empty without a ticket.
	static std::string Make(const std::string& inTicket, const std::string& inChannel);
	// The proof that a server passes on to matchmaking. The channel binding must be the server's own, never one that
	// the player has sent.
	static std::string WithChannel(const std::string& inProof, const std::string& inChannel);
	static bool Verify(const std::string& inTicket, std::string_view inProofWithChannel);
};
