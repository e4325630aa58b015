#pragma once

#include "engine/core/Task.h"

#include <string>

class ScriptedClient;

// Saves a screenshot of each kind of screen and event in a match, named and numbered in the expected order, then quits.
// Moments that do not occur have no file.
engine::Task CaptureScreenshots(ScriptedClient& inPlayer, std::string inFolder);

// Saves screenshots of what a new player sees, numbered in order of appearance. No other frames are rendered.
engine::Task CapturePlaythrough(ScriptedClient& inPlayer, std::string inFolder);

// Time lapse: saves a screenshot about every half second, which also catches short glitches.
engine::Task CaptureTimeLapse(ScriptedClient& inPlayer, std::string inFolder);

// Renders every frame. When the picture flashes more often than is safe, logs it and saves screenshots of the changes.
engine::Task CaptureFlashes(ScriptedClient& inPlayer, std::string inFolder);
