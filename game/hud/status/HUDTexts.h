#pragma once

#include <string>
#include <string_view>

namespace MultiplayerDefs
{
enum class Side : int;
}

// The texts of a match's display.
namespace HUDTexts
{

// The key itself when it has no text: a notice with a key on it is better than none.
std::string Get(const std::string& inKey);
// With the value in place of "{0}".
std::string Fill(const std::string& inKey, std::string_view inValue);
// A player's name in his side's colour; its letters mark nothing.
std::string Name(std::string_view inName, MultiplayerDefs::Side inSide);

} // namespace HUDTexts
