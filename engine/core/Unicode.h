#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine
{

// All strings in the program are UTF-8.

// Appends one character. An invalid code point becomes the replacement character.
void AppendUtf8(std::string& outText, char32_t inCharacter);

// Removes the first character of a non-empty text and returns it. Invalid UTF-8 gives the replacement character, one
// byte at a time.
char32_t DecodeUtf8(std::string_view& inoutText);

std::u16string ToUtf16(std::string_view inText);
std::string ToUtf8(std::u16string_view inText);

// The longest prefix of at most inMaxUnits UTF-16 units that splits no character.
std::string_view TruncateUtf16(std::string_view inText, std::size_t inMaxUnits);

// Works for all alphabets; "ß" becomes "SS".
std::string ToUpper(std::string_view inText);

// Removes the white space at both ends.
std::string_view Trim(std::string_view inText);

// Removes the byte order mark.
std::string_view StripBom(std::string_view inText);

} // namespace engine
