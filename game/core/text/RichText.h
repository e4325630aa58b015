#pragma once

#include <string>
#include <string_view>

// Texts with marks in them, such as "<color=#10a0d4>Anna</color>".
namespace RichText
{

// For what somebody else wrote, a player's name above all: its letters show as they are and mark nothing.
std::string Escape(std::string_view inText);
// The neutralised text in that colour.
std::string Coloured(std::string_view inHexColour, std::string_view inText);

} // namespace RichText
