#pragma once

#include <array>
#include <cstdint>
#include <string>

// Identifiers that nobody else has.
namespace Guids
{

using Guid = std::array<std::uint8_t, 16>;

// From a source of its own: the match's chance must not depend on who counts it.
Guid Generate();
// "0d9c5b1e-..." with 32 digits in five groups.
std::string ToText(const Guid& inGuid);

} // namespace Guids
