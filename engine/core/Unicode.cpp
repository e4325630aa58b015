#include "engine/core/Unicode.h"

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
	const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
	constexpr int FIRST_MARKS[] = {0, 0xC0, 0xE0, 0xF0};
	outText += static_cast<char>(FIRST_MARKS[following] | static_cast<int>(character >> (6 * following)));
	for (int i = following - 1; i >= 0; --i)
	{
		outText += static_cast<char>(0x80 | ((character >> (6 * i)) & 0x3F));
	}
}

std::string_view WithoutByteOrderMark(std::string_view inText)
{
	return inText.starts_with("\xEF\xBB\xBF") ? inText.substr(3) : inText;
}

} // namespace engine
