#pragma once

#include <string>

// Everything on which both ends of a connection must agree: message types, tokens, entity templates, scenes, and what
// people carry.
class SchemaCatalogue
{
public:
	// "72 factories, 29 templates, 28 scenes, 2f1c..."
	static std::string Text();
	// 16 hexadecimal digits that differ as soon as any of it does.
	static std::string Hash();
	// The same, and behind it the `WorldDataHash` of the data: what the build writes into the resource "NetHash".
	static std::string HashOfBuild();
};
