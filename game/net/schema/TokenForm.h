#pragma once

#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <memory>
#include <vector>

// Returns the packet of a token with an element in each of its lists and texts, and with all of its optional parts. Its
// bits stand for the token's format, because an empty token doesn't show what a list contains. Returns an empty packet
// for a class that rejects zeros for its numbers.
std::vector<std::uint8_t> FormOfToken(std::shared_ptr<engine::ProtocolToken> (*inMake)());
