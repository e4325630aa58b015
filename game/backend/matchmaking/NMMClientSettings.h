#pragma once

#include <string>

// What the player at this machine shows the matchmaking service.
struct NMMClientSettings
{
	static inline std::string SessionTicket; // empty before the login; never to be logged
};
