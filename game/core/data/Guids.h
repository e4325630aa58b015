#pragma once

#include <array>
#include <cstdint>
#include <string>

// Globally unique identifiers.
namespace Guids
{

using Guid = std::array<std::uint8_t, 16>;

// Does not use engine::Random, so that seeded matches stay reproducible.
Guid Generate();
// Returns 32 hexadecimal digits in five groups: "0d9c5b1e-...".
std::string ToText(const Guid& inGuid);

} // namespace Guids
