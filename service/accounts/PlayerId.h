#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace service
{

// Random, so that clients can't enumerate the players. 0 is no player. Clients get it as 16 hexadecimal digits.
using PlayerId = std::int64_t;

std::string PlayerIdText(PlayerId inPlayer);
PlayerId PlayerIdFromText(std::string_view inText);

} // namespace service
