#pragma once

#include <string>
#include <string_view>

namespace MultiplayerDefs
{
enum class Side : int;
}

// Texts of the match HUD.
namespace HUDTexts
{

// Returns the key itself if it has no text, because a notice with a key is better than none.
std::string Get(const std::string& inKey);
// Replaces "{0}" in the text by the value.
std::string Fill(const std::string& inKey, std::string_view inValue);
// Returns a player's name as rich text in the colour of their side. Tags in the name itself have no effect.
std::string Name(std::string_view inName, MultiplayerDefs::Side inSide);

} // namespace HUDTexts
