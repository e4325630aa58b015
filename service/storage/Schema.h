#pragma once

#include <span>

namespace service
{

// How the file's tables came to be: the first text makes them, each later one brings the file of the version before
// up to date. A text that a host has run may never change again.
std::span<const char* const> SchemaUpgrades();

} // namespace service
