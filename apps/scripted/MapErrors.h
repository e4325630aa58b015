#pragma once

#include <string>
#include <vector>

// Finds mistakes in the loaded map that would only spoil its matches: spawn points and safes that bots can't reach, and
// missing objectives. Returns an empty list if there is no navigation mesh, which is logged.
std::vector<std::string> FindMapErrors();
