#pragma once

#include <SDL2/SDL.h>

#include <string>

namespace engine
{

// Returns the GUID with which SDL's mappings begin.
std::string GamepadId(SDL_JoystickGUID inId);

// Corrects SDL's mapping of a gamepad before it is opened. For unknown gamepads, SDL 2.26 expects the triggers where
// most Bluetooth gamepads have their right stick, and later versions still do if the triggers are buttons: looking
// around would keep firing. All other gamepads keep their mapping.
void CorrectMapping(int inDevice);

} // namespace engine
