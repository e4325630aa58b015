#pragma once

#include <SDL2/SDL.h>

namespace engine
{

// Detects when the player switches between keyboard layouts. SDL reads the labels of the keys when a window opens and
// when the list of layouts changes, but not at a switch; this makes it read them then, too. SdlInput converts positions
// on the keyboard to keys.
class KeyboardLayout
{
public:
	void Follow(SDL_Window& inWindow);

private:
	int m_Layout = 0; // index in the player's list of layouts
	Uint64 m_NextLook = 0;
};

} // namespace engine
