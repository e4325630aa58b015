#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <string>
#include <string_view>
#include <type_traits>

// 64-bit FNV-1a hash. It detects differences, but is not cryptographic.
class Digest
{
public:
	void Add(const void* inBytes, std::size_t inSize)
	{
		const auto* bytes = static_cast<const unsigned char*>(inBytes);
		for (std::size_t i = 0; i < inSize; ++i)
		{
			m_Value = (m_Value ^ bytes[i]) * 0x100000001B3u;
		}
	}
	void Add(std::string_view inText)
	{
		Add(inText.data(), inText.size());
		Add(0);
	}
	template <class Number>
	requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
	void Add(Number inNumber) { Add(&inNumber, sizeof(inNumber)); }

	// 16 hexadecimal digits.
	std::string Text() const
	{
		char text[17];
		std::snprintf(text, sizeof(text), "%016llx", static_cast<unsigned long long>(m_Value));
		return text;
	}

private:
	std::uint64_t m_Value = 0xCBF29CE484222325u;
};
