#pragma once

#include "engine/core/Task.h"

#include <string>

class ScriptedClient;

// Saves short image sequences of fights, seen over a fighter's shoulder, or from above with the roofs cut off. Quits
// after inCount sequences.
engine::Task KeepClips(ScriptedClient& inPlayer, std::string inFolder, int inCount, bool inFromAbove);
