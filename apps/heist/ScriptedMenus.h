#pragma once

#include "engine/core/Task.h"

#include <string>

// A player without hands at the screens: accepts the terms, takes a name, and plays so many matches. Then the program
// ends in the menu. To be run on a component that survives scene loads.
engine::Task GoThroughMenus(std::string inName, int inMatches);
