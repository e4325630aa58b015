#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/net/EntityRef.h"

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// Malformed data from the network, or data that no honest peer sends. The sender is disconnected, so readers need not
// recover.
class PacketError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// Bit packing: writes a packet as a stream of bits, without alignment. Strings are a 16-bit count of bytes and the
// bytes. In the program they are UTF-8, whatever the encoding in the packet.
class BitWriter
{
public:
	// Writes the lowest inCount bits, 0 to 32.
	void WriteBits(std::uint32_t inValue, int inCount)
	{
		const auto index = static_cast<std::size_t>(m_BitCount) / WORD_BITS;
		const auto used = static_cast<std::size_t>(m_BitCount) % WORD_BITS;
		if (index + 1 >= m_Words.size()) [[unlikely]]
		{
			Grow();
		}
		const std::uint64_t bits = inValue & ((std::uint64_t(1) << inCount) - 1);
		m_Words[index] |= bits << used;
		m_Words[index + 1] = bits >> 1 >> (WORD_BITS - 1 - used); // bits that don't fit into the first word, or zeros
		m_BitCount += inCount;
	}

	void WriteBool(bool inValue) { WriteBits(inValue ? 1 : 0, 1); }
	// Keeps the low 8 bits: -1 arrives as 255.
	void WriteByte(int inValue) { WriteBits(static_cast<std::uint32_t>(inValue), 8); }
	void WriteShort(int inValue) { WriteBits(static_cast<std::uint32_t>(inValue), 16); }
	void WriteInt(std::int32_t inValue) { WriteBits(static_cast<std::uint32_t>(inValue), 32); }
	void WriteFloat(float inValue);
	void WriteVector(const Vector3& inValue);
	void WriteQuaternion(const Quaternion& inValue);
	void WriteAscii(std::string_view inText); // non-ASCII characters become '?'
	void WriteUtf8(std::string_view inText);
	void WriteUtf16(std::string_view inText); // little-endian, without byte order mark
	// Writes a presence bit, then the ID.
	void WriteEntity(const EntityRef& inEntity);
	void WriteEntityId(EntityId inId);

	// Writes the first inBits bits.
	void WriteRun(std::span<const std::uint8_t> inBytes, int inBits);
	void Append(const BitWriter& inOther) { WriteRun(inOther.Bytes(), inOther.m_BitCount); }
	// Keeps the allocated memory.
	void Clear();

	int BitCount() const { return m_BitCount; }
	int ByteCount() const { return (m_BitCount + 7) / 8; }
	// Valid until the next write. The last byte is padded with zeros.
	std::span<const std::uint8_t> Bytes() const
	{
		return {reinterpret_cast<const std::uint8_t*>(m_Words.data()), static_cast<std::size_t>(ByteCount())};
	}

private:
	static constexpr std::size_t WORD_BITS = 64;

	void Grow();

	// In the current word, the unused bits are zero. Later words may contain anything.
	std::vector<std::uint64_t> m_Words;
	int m_BitCount = 0;
};

// Reads what a BitWriter wrote. The data is untrusted: reading past the end, and floats that are NaN or infinite, throw
// a PacketError.
class BitReader
{
public:
	// Does not copy the bytes, which must outlive the reader.
	BitReader(const std::uint8_t* inBytes, std::size_t inSize) : m_Bytes(inBytes), m_BitCount(inSize * 8) {}
	explicit BitReader(std::span<const std::uint8_t> inBytes) : BitReader(inBytes.data(), inBytes.size()) {}

	std::uint32_t ReadBits(int inCount)
	{
		// Loads eight bytes at once, because an unaligned 32-bit value can span five.
		std::uint64_t word = 0;
		if (BitsLeft() >= 8 * sizeof(word)) [[likely]]
		{
			std::memcpy(&word, m_Bytes + m_Position / 8, sizeof(word));
		}
		else
		{
			word = LastBytes(inCount);
		}
		const std::uint64_t value = word >> (m_Position % 8) & ((std::uint64_t(1) << inCount) - 1);
		m_Position += static_cast<std::size_t>(inCount);
		return static_cast<std::uint32_t>(value);
	}
	// Fills the whole span.
	void ReadRun(std::span<std::uint8_t> outBytes);

	bool ReadBool() { return ReadBits(1) != 0; }
	int ReadByte() { return static_cast<int>(ReadBits(8)); } // 0 to 255
	int ReadShort() { return static_cast<std::int16_t>(ReadBits(16)); }
	std::int32_t ReadInt() { return static_cast<std::int32_t>(ReadBits(32)); }
	// Reads a 32-bit number of elements that follow, each at least inBitsEach bits long. Throws a PacketError if the
	// packet is too short for them, so that a forged count can't allocate too much memory.
	int ReadCount(int inBitsEach);
	float ReadFloat();
	Vector3 ReadVector();
	Quaternion ReadQuaternion();
	std::string ReadAscii();
	std::string ReadUtf8();
	std::string ReadUtf16();
	EntityRef ReadEntity();
	EntityId ReadEntityId();

	std::size_t BitsLeft() const { return m_BitCount - m_Position; }

private:
	// Loads the remaining bytes if fewer than 64 bits are left.
	std::uint64_t LastBytes(int inBitsWanted) const;
	std::string ReadBytes();

	const std::uint8_t* m_Bytes;
	std::size_t m_BitCount;
	std::size_t m_Position = 0;
};

} // namespace engine
