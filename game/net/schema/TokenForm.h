#pragma once

#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <memory>
#include <vector>

// The packet of a token that has something in each of its lists and texts, and everything that it may leave out. Its
// bits stand for the token's form, for an empty one does not show what a list holds. None for a class that does not
// take zeros for all of its numbers.
std::vector<std::uint8_t> FormOfToken(std::shared_ptr<engine::ProtocolToken> (*inMake)());
