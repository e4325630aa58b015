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

constexpr std::size_t RUN_STEP = sizeof(std::uint32_t);
static_assert(std::endian::native == std::endian::little, "packets are little-endian");

void WriteBytes(BitWriter& outPacket, std::string_view inBytes)
{
	outPacket.WriteBits(static_cast<std::uint32_t>(inBytes.size()), 16);
	outPacket.WriteRun({reinterpret_cast<const std::uint8_t*>(inBytes.data()), inBytes.size()},
	                   static_cast<int>(inBytes.size()) * 8);
}

} // namespace

void BitWriter::Grow()
{
	constexpr std::size_t SMALLEST = 8;
	m_Words.resize(std::max(SMALLEST, m_Words.size() * 2));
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
		const char32_t character = DecodeUtf8(inText);
		bytes += character < 0x80 ? static_cast<char>(character) : '?';
	}
	WriteBytes(*this, bytes);
}

void BitWriter::WriteUtf8(std::string_view inText)
{
	std::size_t size = std::min(inText.size(), MAX_TEXT_BYTES);
	while (size < inText.size() && (inText[size] & 0xC0) == 0x80)
	{
		--size; // never splits a character
	}
	WriteBytes(*this, inText.substr(0, size));
}

void BitWriter::WriteUtf16(std::string_view inText)
{
	std::string bytes;
	for (const char16_t unit : ToUtf16(TruncateUtf16(inText, MAX_TEXT_BYTES / 2)))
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
	// Short encoding: most entities are created by the server and have low numbers.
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

void BitWriter::WriteRun(std::span<const std::uint8_t> inBytes, int inBits)
{
	std::size_t next = 0;
	for (; inBits >= 32; inBits -= 32, next += RUN_STEP)
	{
		std::uint32_t word = 0;
		std::memcpy(&word, &inBytes[next], RUN_STEP);
		WriteBits(word, 32);
	}
	for (; inBits > 0; inBits -= 8, ++next)
	{
		WriteBits(inBytes[next], std::min(inBits, 8));
	}
}

void BitWriter::Clear()
{
	if (!m_Words.empty())
	{
		m_Words.front() = 0;
	}
	m_BitCount = 0;
}

std::uint64_t BitReader::LastBytes(int inBitsWanted) const
{
	if (static_cast<std::size_t>(inBitsWanted) > BitsLeft())
	{
		throw PacketError("the packet ends too early");
	}
	std::uint64_t word = 0;
	for (std::size_t i = m_BitCount / 8; i > m_Position / 8; --i)
	{
		word = word << 8 | m_Bytes[i - 1];
	}
	return word;
}

void BitReader::ReadRun(std::span<std::uint8_t> outBytes)
{
	std::size_t next = 0;
	for (; next + RUN_STEP <= outBytes.size(); next += RUN_STEP)
	{
		const std::uint32_t word = ReadBits(32);
		std::memcpy(&outBytes[next], &word, RUN_STEP);
	}
	for (; next < outBytes.size(); ++next)
	{
		outBytes[next] = static_cast<std::uint8_t>(ReadBits(8));
	}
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
		throw PacketError("a number is NaN or infinite");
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
		throw PacketError("a string is longer than its packet");
	}
	std::string bytes(size, '\0');
	ReadRun({reinterpret_cast<std::uint8_t*>(bytes.data()), bytes.size()});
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
	// Invalid UTF-8 is replaced, so that all other code can rely on valid text.
	for (std::string_view rest = bytes; !rest.empty();)
	{
		AppendUtf8(text, DecodeUtf8(rest));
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
