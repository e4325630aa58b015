#pragma once

#include <string>

namespace NetStateUtils
{

// The local time as "HH:mm:ss", for the log.
std::string GetTimestampAsString();

} // namespace NetStateUtils
