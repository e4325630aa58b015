#pragma once

#include <string>

// What both ends of a connection must have alike in their data: on both sides people walk between the same solid
// things, and what the network moves there goes by its order in the map's file. Pictures, light, sound and figures may
// differ.
class WorldDataHash
{
public:
	// 16 hexadecimal digits. Reads all maps and templates, which takes too long for a program that starts.
	static std::string Hash();
};
