/*
 * Converts between UTF-8, UTF-16 and code points, and edits UTF-8 text. DecodeUtf8 and AppendUtf8
 * do the work for the other conversions, so faulty input becomes U+FFFD instead of an error. Trim,
 * StripBom and TruncateUtf16 return views into the caller's text, which has to outlive them.
 */
#include "engine/core/Unicode.h"

#include <clocale>
#include <cwctype>

namespace engine
{

void AppendUtf8(std::string& outText, char32_t inCharacter)
{
	const bool isSurrogate = inCharacter >= 0xD800 && inCharacter < 0xE000;
	const char32_t character = isSurrogate || inCharacter > 0x10FFFF ? 0xFFFD : inCharacter;
	if (character < 0x80)
	{
		outText += static_cast<char>(character);
		return;
	}
	// Number of bytes after the first, each holding 6 bits. Example: U+20AC has 2, which gives E2
	// 82 AC.
	const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
	constexpr int FIRST_MARKS[] = {0, 0xC0, 0xE0, 0xF0};
	outText += static_cast<char>(FIRST_MARKS[following] | static_cast<int>(character >> (6 * following)));
	for (int i = following - 1; i >= 0; --i)
	{
		outText += static_cast<char>(0x80 | ((character >> (6 * i)) & 0x3F));
	}
}

char32_t DecodeUtf8(std::string_view& inoutText)
{
	const auto first = static_cast<unsigned char>(inoutText.front());
	// 0 marks bytes that can't start a character: continuation bytes, C0 and C1, which would only
	// give overlong forms, and those from F5 on, which would exceed 10FFFF.
	const std::size_t length = first < 0x80   ? 1
	                           : first < 0xC2 ? 0
	                           : first < 0xE0 ? 2
	                           : first < 0xF0 ? 3
	                           : first < 0xF5 ? 4
	                                          : 0;
	char32_t character = length <= 1 ? first : first & (0x7Fu >> length);
	bool isWhole = length != 0 && length <= inoutText.size();
	for (std::size_t i = 1; isWhole && i < length; ++i)
	{
		const auto byte = static_cast<unsigned char>(inoutText[i]);
		isWhole = (byte & 0xC0) == 0x80;
		character = (character << 6) | (byte & 0x3F);
	}
	constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000};
	const bool isSurrogate = character >= 0xD800 && character < 0xE000;
	// Also rejects overlong forms: E0 80 80 decodes to 0, below the 0x800 that three bytes need.
	// Removing a single byte lets decoding resume at the next valid start.
	if (!isWhole || character < SMALLEST[length] || character > 0x10FFFF || isSurrogate)
	{
		inoutText.remove_prefix(1);
		return 0xFFFD;
	}
	inoutText.remove_prefix(length);
	return character;
}

std::u16string ToUtf16(std::string_view inText)
{
	std::u16string units;
	units.reserve(inText.size());
	while (!inText.empty())
	{
		const char32_t character = DecodeUtf8(inText);
		if (character < 0x10000)
		{
			units += static_cast<char16_t>(character);
		}
		else
		{
			// Example: U+1F600 less 0x10000 is 0xF600, which gives D83D and DE00.
			units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
			units += static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
		}
	}
	return units;
}

std::string ToUtf8(std::u16string_view inText)
{
	std::string text;
	text.reserve(inText.size());
	for (std::size_t i = 0; i < inText.size(); ++i)
	{
		const char32_t unit = inText[i];
		const bool isPair = unit >= 0xD800 && unit < 0xDC00 && i + 1 < inText.size() && inText[i + 1] >= 0xDC00 &&
		                    inText[i + 1] < 0xE000;
		// A pair consumes its second unit through ++i. A lone surrogate is passed on as it is, and
		// AppendUtf8 replaces it.
		AppendUtf8(text, isPair ? 0x10000 + ((unit - 0xD800) << 10) + (inText[++i] - 0xDC00) : unit);
	}
	return text;
}

std::string_view TruncateUtf16(std::string_view inText, std::size_t inMaxUnits)
{
	std::string_view rest = inText;
	std::size_t length = 0;
	// The break skips the update of length, which then still ends at the last character that fit.
	// Example: "a" and U+1F600 need 3 units, so a limit of 2 leaves "a".
	for (std::size_t units = 0; !rest.empty(); length = inText.size() - rest.size())
	{
		units += DecodeUtf8(rest) < 0x10000 ? 1 : 2;
		if (units > inMaxUnits)
		{
			break;
		}
	}
	return inText.substr(0, length);
}

std::string ToUpper(std::string_view inText)
{
	// Independent of the system's locale.
	static const locale_t unicode = ::newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
	std::string upper;
	upper.reserve(inText.size());
	while (!inText.empty())
	{
		const char32_t character = DecodeUtf8(inText);
		// Handled apart, because towupper_l can return only one character.
		if (character == U'ß')
		{
			upper += "SS";
			continue;
		}
		const wint_t capital =
		    unicode != nullptr ? ::towupper_l(static_cast<wint_t>(character), unicode) : static_cast<wint_t>(character);
		AppendUtf8(upper, static_cast<char32_t>(capital));
	}
	return upper;
}

std::string_view Trim(std::string_view inText)
{
	constexpr std::string_view WHITE_SPACE = " \t\n\v\f\r";
	const std::size_t start = inText.find_first_not_of(WHITE_SPACE);
	return start == std::string_view::npos ? std::string_view()
	                                       : inText.substr(start, inText.find_last_not_of(WHITE_SPACE) + 1 - start);
}

std::string_view StripBom(std::string_view inText)
{
	return inText.starts_with("\xEF\xBB\xBF") ? inText.substr(3) : inText;
}

} // namespace engine
