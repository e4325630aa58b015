#pragma once

#include <string>

// Hash of the data that must be the same on both ends of a connection: colliders, because server and client both
// simulate the players' movement, and network entities, which are identified by their order in the map's file.
// Textures, lights, sounds and balancing may differ.
class WorldDataHash
{
public:
	// 16 hexadecimal digits. Reads all maps and templates, which takes too long at program start.
	static std::string Hash();
};
