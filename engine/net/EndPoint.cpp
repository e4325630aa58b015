#include "engine/net/EndPoint.h"

#include <charconv>
#include <system_error>

namespace engine
{

std::optional<std::uint32_t> EndPoint::ParseAddress(const std::string& inText)
{
	std::uint32_t address = 0;
	const char* position = inText.data();
	const char* end = position + inText.size();
	for (int i = 0; i < 4; ++i)
	{
		if (i > 0 && (position == end || *position++ != '.'))
		{
			return std::nullopt;
		}
		std::uint8_t part = 0;
		const auto [next, error] = std::from_chars(position, end, part);
		if (error != std::errc())
		{
			return std::nullopt;
		}
		position = next;
		address = address << 8 | part;
	}
	return position == end ? std::optional(address) : std::nullopt;
}

std::string EndPoint::AddressText(std::uint32_t inAddress)
{
	std::string text;
	for (int shift = 24; shift >= 0; shift -= 8)
	{
		text += (shift == 24 ? "" : ".") + std::to_string(inAddress >> shift & 0xFF);
	}
	return text;
}

std::string EndPoint::ToString() const
{
	return AddressText(Address) + ":" + std::to_string(Port);
}

} // namespace engine
