#pragma once

#include <SDL2/SDL.h>

namespace engine
{

struct WindowOptions;

// Where the window stands on the desktop: all over a display, or in a frame. The player changes that by F11 or
// Alt+Enter, and closes it by Alt+F4 also where no frame has a button for that.
class WindowPlacement final
{
public:
	// The options tell how large it is in its frame. It never is larger than its display.
	WindowPlacement(const WindowOptions& inOptions, Uint32 inFlags);

	// None when there is no window to be had. Whoever asked for it destroys it.
	SDL_Window* Get() const { return m_Window; }
	bool IsFullScreen() const;
	// Whether the pressed key is the window's own, so that the game does not hear of it.
	bool TakesKey(const SDL_KeyboardEvent& inEvent);
	// Once a frame, when its picture is done: does what the keys have asked for.
	void Step();

private:
	void FillDisplay();
	void ReturnToFrame();

	SDL_Window* m_Window = nullptr;
	SDL_Rect m_Place{}; // before it filled the display
	bool m_IsMaximized = false;
	bool m_IsPlaceOurs = false; // without a window manager, or before one knew the place
	bool m_HasToChange = false;
};

} // namespace engine
