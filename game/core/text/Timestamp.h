#pragma once

#include <string>

// Most of this namespace is in `game/net/entities`.
namespace NetStateUtils
{

// The local time as "HH:mm:ss", for the log.
std::string GetTimestampAsString();

} // namespace NetStateUtils
