#pragma once

#include <string>
#include <string_view>

// Builds rich text, such as "<color=#10a0d4>Anna</color>".
namespace RichText
{

// For untrusted text such as players' names, so that tags in it have no effect.
std::string Escape(std::string_view inText);
// Returns the escaped text in that colour.
std::string Coloured(std::string_view inHexColour, std::string_view inText);

} // namespace RichText
