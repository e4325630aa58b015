#pragma once

#include <string>

// Matchmaking credentials of the local player.
struct NMMClientSettings
{
	static inline std::string SessionTicket; // empty before the login; never to be logged
};
