#pragma once

#include "engine/core/Task.h"

#include <string>

class ScriptedClient;

// Plays a match to its end and keeps a picture of every kind of thing that it shows its player, named and numbered in
// the order in which they should come. A moment that does not come has none.
engine::Task CaptureScreenshots(ScriptedClient& inPlayer, std::string inFolder);

// Keeps a picture of what a new player comes across, in the order in which he does. Nothing else is drawn.
engine::Task CapturePlaythrough(ScriptedClient& inPlayer, std::string inFolder);

// A picture every half second, as long as he plays. What flashes up for a moment only shows there.
engine::Task CaptureTimeLapse(ScriptedClient& inPlayer, std::string inFolder);
