#pragma once

#include <string>
#include <string_view>

namespace engine
{

// Appends one character; a number that is none becomes the replacement character.
void AppendUtf8(std::string& outText, char32_t inCharacter);

// What some editors put in front of a text is no part of it.
std::string_view WithoutByteOrderMark(std::string_view inText);

} // namespace engine
