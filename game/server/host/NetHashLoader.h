#pragma once

#include <string>

// The build's hash of everything that travels; a client with another one cannot talk to this server.
class NetHashLoader
{
public:
	// Empty, and logged, while the resource "NetHash" is missing.
	static std::string LoadHashFromResource();
};
