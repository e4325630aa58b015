#pragma once

#include <string>

// The party that a player gathers before a match.
// STAND-IN: nobody can gather one yet.
class PrelobbyManagerRest
{
public:
	static inline std::string SessionTicket; // never to be logged

	// The party does not go on together.
	static void MatchMakingCanceled() {}
	// The leader has found the match; the others follow him there.
	static void SetMatchResult(const std::string& /*inIPv4*/, const std::string& /*inIPv6*/,
	                           const std::string& /*inPort*/, const std::string& /*inLobbyId*/,
	                           const std::string& /*inTicket*/)
	{
	}
};
