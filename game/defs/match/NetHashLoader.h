#pragma once

#include <string>

// The build's hash of the network protocol. Clients with another hash are incompatible with this server.
class NetHashLoader
{
public:
	// Returns an empty string and logs an error if the resource "NetHash" is missing.
	static std::string LoadHashFromResource();
	// HTTP header with the hash. Matchmaking assigns players to servers with the same one.
	static constexpr const char* Header = "X-Net-Hash";
};
