#pragma once

#include "engine/core/Task.h"

#include <string>

class ScriptedClient;

// Keeps short rows of pictures of fights, seen over the shoulder of one who fights, or from above with the roofs cut
// away. After so many rows the client ends.
engine::Task KeepClips(ScriptedClient& inPlayer, std::string inFolder, int inCount, bool inFromAbove);
