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

// What came in does not follow the format, or holds what no honest peer sends. It costs the sender its connection, so
// readers need not go on after it.
class PacketError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// A packet as a run of bits, without any alignment. Texts are UTF-8 in the program, whatever they travel as: a 16-bit
// count of bytes, then the bytes.
class BitWriter
{
public:
	// The lowest bits, 0 to 32 of them.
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
		m_Words[index + 1] = bits >> 1 >> (WORD_BITS - 1 - used); // what did not fit, or zeros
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
	void WriteAscii(std::string_view inText); // other characters become '?'
	void WriteUtf8(std::string_view inText);
	void WriteUtf16(std::string_view inText); // low byte first, without a mark
	// A presence bit, then the number.
	void WriteEntity(const EntityRef& inEntity);
	void WriteEntityId(EntityId inId);

	// The first so many bits of them.
	void WriteRun(std::span<const std::uint8_t> inBytes, int inBits);
	// Everything that another writer holds.
	void Append(const BitWriter& inOther) { WriteRun(inOther.Bytes(), inOther.m_BitCount); }
	// Keeps its memory.
	void Clear();

	int BitCount() const { return m_BitCount; }
	int ByteCount() const { return (m_BitCount + 7) / 8; }
	// Good until the next writing. The last byte is filled up with zeros.
	std::span<const std::uint8_t> Bytes() const
	{
		return {reinterpret_cast<const std::uint8_t*>(m_Words.data()), static_cast<std::size_t>(ByteCount())};
	}

private:
	static constexpr std::size_t WORD_BITS = 64;

	void Grow();

	// The one that is being filled has zeros behind its bits; those after it may hold anything.
	std::vector<std::uint64_t> m_Words;
	int m_BitCount = 0;
};

// Reads what a BitWriter wrote. The bytes come from outside: reading past their end and numbers that are none throw a
// PacketError.
class BitReader
{
public:
	// The bytes stay the caller's.
	BitReader(const std::uint8_t* inBytes, std::size_t inSize) : m_Bytes(inBytes), m_BitCount(inSize * 8) {}
	explicit BitReader(std::span<const std::uint8_t> inBytes) : BitReader(inBytes.data(), inBytes.size()) {}

	std::uint32_t ReadBits(int inCount)
	{
		// Eight bytes at once: a value of 32 bits may touch five.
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
	// Fills them all.
	void ReadRun(std::span<std::uint8_t> outBytes);

	bool ReadBool() { return ReadBits(1) != 0; }
	int ReadByte() { return static_cast<int>(ReadBits(8)); } // 0 to 255
	int ReadShort() { return static_cast<std::int16_t>(ReadBits(16)); }
	std::int32_t ReadInt() { return static_cast<std::int32_t>(ReadBits(32)); }
	// A 32-bit number of things that follow, each at least so many bits long; not more than the packet can still hold.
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
	// From the present one on, when fewer than 64 bits are left.
	std::uint64_t LastBytes(int inBitsWanted) const;
	std::string ReadBytes();

	const std::uint8_t* m_Bytes;
	std::size_t m_BitCount;
	std::size_t m_Position = 0;
};

} // namespace engine
