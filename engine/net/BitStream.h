#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/net/EntityRef.h"

#include <cstddef>
#include <cstdint>
#include <cstring>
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
		// Eight bytes at once: a value of 32 bits may touch five.
		const auto start = static_cast<std::size_t>(m_BitCount) / 8;
		if (start + sizeof(std::uint64_t) > m_Bytes.size())
		{
			Grow();
		}
		std::uint64_t word = 0;
		std::memcpy(&word, m_Bytes.data() + start, sizeof(word));
		word |= (inValue & ((std::uint64_t(1) << inCount) - 1)) << (m_BitCount % 8);
		std::memcpy(m_Bytes.data() + start, &word, sizeof(word));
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

	// Everything that another writer holds.
	void Append(const BitWriter& inOther);
	void Clear();

	int BitCount() const { return m_BitCount; }
	int ByteCount() const { return (m_BitCount + 7) / 8; }
	// The last byte is filled up with zeros.
	const std::vector<std::uint8_t>& Bytes() const;

private:
	void Grow();

	// Zeros behind what is written, until somebody looks.
	mutable std::vector<std::uint8_t> m_Bytes;
	int m_BitCount = 0;
};

// Reads what a BitWriter wrote. The bytes come from outside: reading past their end and numbers that are none throw a
// PacketError.
class BitReader
{
public:
	// The bytes stay the caller's.
	BitReader(const std::uint8_t* inBytes, std::size_t inSize) : m_Bytes(inBytes), m_BitCount(inSize * 8) {}
	explicit BitReader(const std::vector<std::uint8_t>& inBytes) : BitReader(inBytes.data(), inBytes.size()) {}

	std::uint32_t ReadBits(int inCount);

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
	std::string ReadBytes();

	const std::uint8_t* m_Bytes;
	std::size_t m_BitCount;
	std::size_t m_Position = 0;
};

} // namespace engine
