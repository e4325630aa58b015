#pragma once

#include <string>

// The protocol version: a hash of everything on which both ends of a connection must agree. That is the packet format,
// message types, tokens, entity templates, scenes, and the IDs of characters and their equipment.
class SchemaCatalogue
{
public:
	// For the log: "72 factories, 29 templates, 28 scenes, 2f1c..."
	static std::string Text();
	// 16 hexadecimal digits, which change whenever any of it changes.
	static std::string Hash();
	// Returns Hash, followed by the `WorldDataHash` of the data. The build writes it into the resource "NetHash".
	static std::string HashOfBuild();
};
