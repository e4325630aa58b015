#pragma once

#include <string>

// What the entities of players, soldiers and deployed things share.
namespace NetStateUtils
{

// The local time as "HH:mm:ss".
std::string GetTimestampAsString();

} // namespace NetStateUtils
