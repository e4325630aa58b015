#include "game/net/schema/TokenForm.h"

#include "engine/net/BitStream.h"

std::vector<std::uint8_t> FormOfToken(std::shared_ptr<engine::ProtocolToken> (*inMake)())
{
	constexpr std::size_t MAX_BYTES = 1024;
	std::vector<std::uint8_t> packet(MAX_BYTES);
	// Returns how many bits a token reads from the packet; 0 if it rejects them.
	const auto measure = [&]() -> std::size_t {
		engine::BitReader reader(packet);
		try
		{
			inMake()->Read(reader);
		}
		catch (const engine::PacketError&)
		{
			return 0;
		}
		return MAX_BYTES * 8 - reader.BitsLeft();
	};
	// A bit that makes the token longer is the lowest one of a count, or the flag of an optional part. The higher bits
	// of a count add twice as much each, and stay 0.
	std::size_t length = measure();
	std::size_t lastGrowth = 0;
	for (std::size_t bit = 0; bit < length; ++bit)
	{
		const auto mask = static_cast<std::uint8_t>(1 << bit % 8);
		packet[bit / 8] |= mask;
		const std::size_t longer = measure();
		const std::size_t growth = longer > length ? longer - length : 0;
		if (growth == 0 || growth == 2 * lastGrowth)
		{
			packet[bit / 8] &= static_cast<std::uint8_t>(~mask);
		}
		else
		{
			length = longer;
		}
		lastGrowth = growth;
	}
	packet.resize((length + 7) / 8);
	return packet;
}
