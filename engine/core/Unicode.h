#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine
{

// Texts are UTF-8 everywhere in the program.

// Appends one character; a number that is none becomes the replacement character.
void AppendUtf8(std::string& outText, char32_t inCharacter);

// Takes the first character off a text that is not empty. Bytes that are no UTF-8 give the replacement character, one
// at a time.
char32_t DecodeUtf8(std::string_view& inoutText);

std::u16string ToUtf16(std::string_view inText);
std::string ToUtf8(std::u16string_view inText);

// The longest beginning of at most so many UTF-16 units that halves no character.
std::string_view TruncateUtf16(std::string_view inText, std::size_t inMaxUnits);

// The capitals of every alphabet, "ß" as "SS".
std::string ToUpper(std::string_view inText);

// Without the white space at both ends.
std::string_view Trim(std::string_view inText);

// What some editors put in front of a text is no part of it.
std::string_view StripBom(std::string_view inText);

} // namespace engine
