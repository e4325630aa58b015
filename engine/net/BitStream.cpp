#include "engine/net/BitStream.h"

#include "engine/core/Unicode.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace engine
{

namespace
{

constexpr std::size_t MAX_TEXT_BYTES = 0xFFFF;

constexpr std::size_t WORD = sizeof(std::uint64_t);
static_assert(std::endian::native == std::endian::little, "packets have their lowest byte first");

void WriteBytes(BitWriter& outPacket, std::string_view inBytes)
{
	outPacket.WriteBits(static_cast<std::uint32_t>(inBytes.size()), 16);
	for (const char byte : inBytes)
	{
		outPacket.WriteBits(static_cast<unsigned char>(byte), 8);
	}
}

} // namespace

void BitWriter::Grow()
{
	constexpr std::size_t SMALLEST = 64;
	m_Bytes.resize(std::max(SMALLEST, m_Bytes.size() * 2));
}

const std::vector<std::uint8_t>& BitWriter::Bytes() const
{
	m_Bytes.resize(static_cast<std::size_t>(ByteCount()));
	return m_Bytes;
}

void BitWriter::WriteFloat(float inValue)
{
	WriteBits(std::bit_cast<std::uint32_t>(inValue), 32);
}

void BitWriter::WriteVector(const Vector3& inValue)
{
	WriteFloat(inValue.X);
	WriteFloat(inValue.Y);
	WriteFloat(inValue.Z);
}

void BitWriter::WriteQuaternion(const Quaternion& inValue)
{
	WriteFloat(inValue.X);
	WriteFloat(inValue.Y);
	WriteFloat(inValue.Z);
	WriteFloat(inValue.W);
}

void BitWriter::WriteAscii(std::string_view inText)
{
	std::string bytes;
	while (!inText.empty() && bytes.size() < MAX_TEXT_BYTES)
	{
		const char32_t character = TakeUtf8(inText);
		bytes += character < 0x80 ? static_cast<char>(character) : '?';
	}
	WriteBytes(*this, bytes);
}

void BitWriter::WriteUtf8(std::string_view inText)
{
	std::size_t size = std::min(inText.size(), MAX_TEXT_BYTES);
	while (size < inText.size() && (inText[size] & 0xC0) == 0x80)
	{
		--size; // no character is cut in two
	}
	WriteBytes(*this, inText.substr(0, size));
}

void BitWriter::WriteUtf16(std::string_view inText)
{
	std::string bytes;
	for (const char16_t unit : ToUtf16(CutToUtf16Units(inText, MAX_TEXT_BYTES / 2)))
	{
		bytes += static_cast<char>(unit & 0xFF);
		bytes += static_cast<char>(unit >> 8);
	}
	WriteBytes(*this, bytes);
}

void BitWriter::WriteEntity(const EntityRef& inEntity)
{
	const bool isPresent = inEntity.Id() != 0;
	WriteBool(isPresent);
	if (isPresent)
	{
		WriteEntityId(inEntity.Id());
	}
}

void BitWriter::WriteEntityId(EntityId inId)
{
	// Most entities are the server's, and among its first.
	const EntityId creator = inId >> ENTITY_NUMBER_BITS;
	const EntityId number = inId & ((1u << ENTITY_NUMBER_BITS) - 1);
	WriteBool(creator != 0);
	if (creator != 0)
	{
		WriteBits(creator, 32 - ENTITY_NUMBER_BITS);
	}
	const bool isSmall = number < 256;
	WriteBool(isSmall);
	WriteBits(number, isSmall ? 8 : ENTITY_NUMBER_BITS);
}

void BitWriter::Append(const BitWriter& inOther)
{
	int left = inOther.m_BitCount;
	for (const std::uint8_t byte : inOther.Bytes())
	{
		WriteBits(byte, std::min(left, 8));
		left -= 8;
	}
}

void BitWriter::Clear()
{
	m_Bytes.clear();
	m_BitCount = 0;
}

std::uint32_t BitReader::ReadBits(int inCount)
{
	if (static_cast<std::size_t>(inCount) > BitsLeft())
	{
		throw PacketError("the packet ends too early");
	}
	const std::size_t start = m_Position / 8;
	std::uint64_t word = 0;
	std::memcpy(&word, m_Bytes + start, std::min(WORD, m_BitCount / 8 - start));
	const std::uint64_t value = word >> (m_Position % 8) & ((std::uint64_t(1) << inCount) - 1);
	m_Position += static_cast<std::size_t>(inCount);
	return static_cast<std::uint32_t>(value);
}

int BitReader::ReadCount(int inBitsEach)
{
	const int count = std::max(ReadInt(), 0);
	if (static_cast<std::size_t>(count) > BitsLeft() / static_cast<std::size_t>(inBitsEach))
	{
		throw PacketError("a list is longer than its packet");
	}
	return count;
}

float BitReader::ReadFloat()
{
	const float value = std::bit_cast<float>(ReadBits(32));
	if (!std::isfinite(value))
	{
		throw PacketError("a number that is none");
	}
	return value;
}

Vector3 BitReader::ReadVector()
{
	const float x = ReadFloat();
	const float y = ReadFloat();
	return {x, y, ReadFloat()};
}

Quaternion BitReader::ReadQuaternion()
{
	const float x = ReadFloat();
	const float y = ReadFloat();
	const float z = ReadFloat();
	return {x, y, z, ReadFloat()};
}

std::string BitReader::ReadBytes()
{
	const std::uint32_t size = ReadBits(16);
	if (size * 8 > BitsLeft())
	{
		throw PacketError("a text is longer than its packet");
	}
	std::string bytes(size, '\0');
	for (char& byte : bytes)
	{
		byte = static_cast<char>(ReadBits(8));
	}
	return bytes;
}

std::string BitReader::ReadAscii()
{
	std::string text = ReadBytes();
	std::replace_if(
	    text.begin(), text.end(), [](char inCharacter) { return static_cast<unsigned char>(inCharacter) >= 0x80; },
	    '?');
	return text;
}

std::string BitReader::ReadUtf8()
{
	const std::string bytes = ReadBytes();
	std::string text;
	text.reserve(bytes.size());
	// Whoever shows or stores the text may rely on its being well formed.
	for (std::string_view rest = bytes; !rest.empty();)
	{
		AppendUtf8(text, TakeUtf8(rest));
	}
	return text;
}

std::string BitReader::ReadUtf16()
{
	const std::string bytes = ReadBytes();
	std::u16string units;
	for (std::size_t i = 0; i + 1 < bytes.size(); i += 2)
	{
		units +=
		    static_cast<char16_t>(static_cast<unsigned char>(bytes[i]) | static_cast<unsigned char>(bytes[i + 1]) << 8);
	}
	return ToUtf8(units);
}

EntityRef BitReader::ReadEntity()
{
	return ReadBool() ? EntityRef(ReadEntityId()) : EntityRef();
}

EntityId BitReader::ReadEntityId()
{
	const EntityId creator = ReadBool() ? ReadBits(32 - ENTITY_NUMBER_BITS) : 0;
	const EntityId number = ReadBits(ReadBool() ? 8 : ENTITY_NUMBER_BITS);
	return creator << ENTITY_NUMBER_BITS | number;
}

} // namespace engine
