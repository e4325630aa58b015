#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace service
{

// Random, so that nobody can list the others; 0 for nobody. Outside it is a text of sixteen hexadecimal digits.
using PlayerId = std::int64_t;

std::string PlayerIdText(PlayerId inPlayer);
PlayerId PlayerIdFromText(std::string_view inText);

} // namespace service
