#include "engine/net/BitStream.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

using namespace engine;

// Values of every width at every bit offset, from a writer that has held a longer packet before.
TEST(BitStream, ReadsBackWhatWasWritten)
{
	RandomSource random(1);
	BitWriter packet;
	for (int length = 200; length >= 0; --length)
	{
		packet.Clear();
		std::vector<std::pair<std::uint32_t, int>> written;
		for (int i = 0; i < length; ++i)
		{
			const int bits = random.Range(0, 33);
			const std::uint32_t value = static_cast<std::uint32_t>(random.Range(0, 1 << 30)) * 2654435761u;
			packet.WriteBits(value, bits);
			written.emplace_back(bits == 32 ? value : value % (1u << bits), bits);
		}
		BitWriter shifted;
		shifted.WriteBits(0, length % 8);
		shifted.Append(packet);

		// Of the exact size, so that the sanitizer detects reads past the end.
		const std::vector<std::uint8_t> bytes(shifted.Bytes().begin(), shifted.Bytes().end());
		BitReader reader(bytes);
		reader.ReadBits(length % 8);
		for (const auto& [value, bits] : written)
		{
			ASSERT_EQ(reader.ReadBits(bits), value) << length;
		}
		ASSERT_LT(reader.BitsLeft(), 8u);
		EXPECT_EQ(reader.ReadBits(static_cast<int>(reader.BitsLeft())), 0u);
		EXPECT_THROW(reader.ReadBool(), PacketError);
	}
	for (const EntityId id : {1u, 255u, 256u, 65'536u})
	{
		packet.Clear();
		packet.WriteEntityId(id);
		EXPECT_EQ(BitReader(packet.Bytes()).ReadEntityId(), id);
	}
}
