#pragma once

#include <SDL2/SDL.h>

#include <string>

namespace engine
{

// As it stands in front of SDL's mappings.
std::string GamepadId(SDL_JoystickGUID inId);

// Most Bluetooth gamepads have their right stick where SDL 2.26 looks for the triggers of those that it doesn't know,
// and later ones still do if the triggers are buttons: whoever looked around would fire for ever. Before it is opened
// such a gamepad gets the right mapping; all others keep theirs.
void MendMapping(int inDevice);

} // namespace engine
