#pragma once

#include <SDL2/SDL.h>

namespace engine
{

struct WindowOptions;

// Position and size of the window on the desktop. F11 and Alt+Enter toggle full screen; Alt+F4 closes the window, even
// if it has no button for that.
class WindowPlacement final
{
public:
	// The options contain the size outside full screen, which is limited to that of the display.
	WindowPlacement(const WindowOptions& inOptions, Uint32 inFlags);

	// Returns nullptr if no window could be created. The caller has to destroy it.
	SDL_Window* Get() const { return m_Window; }
	bool IsFullScreen() const;
	// Handles the window's own keys. Returns true for those, so that the game ignores them.
	bool TakesKey(const SDL_KeyboardEvent& inEvent);
	// Call it once per frame, after presenting the frame. Switches between window and full screen if a key has
	// requested that.
	void Step();

private:
	void FillDisplay();
	void ReturnToFrame();

	SDL_Window* m_Window = nullptr;
	SDL_Rect m_Place{}; // before full screen
	bool m_IsMaximized = false;
	bool m_IsPlaceOurs = false; // no window manager has placed it yet
	bool m_HasToChange = false;
};

} // namespace engine
