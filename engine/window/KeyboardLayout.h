#pragma once

#include <SDL2/SDL.h>

namespace engine
{

// Whoever has several layouts switches between them while he plays. SDL reads what they write on the keys when a window
// opens and when he gets others, but not at a switch; this makes it read them then, too. Which key a place
// stands for is known to SdlInput.
class KeyboardLayout
{
public:
	void Follow(SDL_Window& inWindow);

private:
	int m_Layout = 0; // the first, second... of his
	Uint64 m_NextLook = 0;
};

} // namespace engine
