#include "game/core/data/Guids.h"

#include <cstdio>
#include <random>

namespace Guids
{

Guid Generate()
{
	static std::random_device chance;
	Guid guid;
	for (std::uint8_t& byte : guid)
	{
		byte = static_cast<std::uint8_t>(chance());
	}
	return guid;
}

std::string ToText(const Guid& inGuid)
{
	std::string text;
	for (std::size_t i = 0; i < inGuid.size(); ++i)
	{
		char byte[3];
		std::snprintf(byte, sizeof(byte), "%02x", inGuid[i]);
		text += (i == 4 || i == 6 || i == 8 || i == 10 ? "-" : "") + std::string(byte);
	}
	return text;
}

} // namespace Guids
