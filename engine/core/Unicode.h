#pragma once

#include <string>

namespace engine
{

// Appends one character; a number that is none becomes the replacement character.
void AppendUtf8(std::string& outText, char32_t inCharacter);

} // namespace engine
