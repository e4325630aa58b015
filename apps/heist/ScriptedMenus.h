#pragma once

#include "engine/core/Task.h"

#include <string>

class ScriptedClient;

// A player without hands at the screens: accepts the terms, writes his name, closes what explains the menu, and plays
// so many matches. Then the program ends in the menu. To be run on a component that survives scene loads.
engine::Task GoThroughMenus(engine::Ref<ScriptedClient> inPlayer, std::string inName, int inMatches, bool inLearns);
