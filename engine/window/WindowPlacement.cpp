#include "engine/window/WindowPlacement.h"

#include "engine/core/Application.h"
#include "engine/render/Window.h"

#include <algorithm>
#include <utility>

namespace engine
{

namespace
{

// Maximum size of a window manager's decorations. Their real size is only known once the window exists.
constexpr int FRAME_WIDTH = 16;
constexpr int FRAME_HEIGHT = 48;

bool HasFrame(SDL_Window* inWindow)
{
	int top = 0;
	return SDL_GetWindowBordersSize(inWindow, &top, nullptr, nullptr, nullptr) == 0 && top > 0;
}

} // namespace

WindowPlacement::WindowPlacement(const WindowOptions& inOptions, Uint32 inFlags)
{
	SDL_Rect room{0, 0, inOptions.Width, inOptions.Height};
	SDL_GetDisplayUsableBounds(0, &room);
	m_Place.w = std::min(inOptions.Width, room.w);
	m_Place.h = std::min(inOptions.Height, room.h);
	const int spareWidth = room.w - m_Place.w - FRAME_WIDTH;
	const int spareHeight = room.h - m_Place.h - FRAME_HEIGHT;
	m_Place.x = room.x + std::max(spareWidth / 2, 0);
	m_Place.y = room.y + std::max(spareHeight / 2, 0);
	// Only the window manager knows how much space its decorations leave.
	m_IsMaximized = spareWidth < 0 || spareHeight < 0;
	m_IsPlaceOurs = true;

	SDL_Rect place = m_Place;
	if (inOptions.IsFullScreen)
	{
		SDL_GetDisplayBounds(0, &place);
		inFlags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
	}
	else if (m_IsMaximized)
	{
		inFlags |= SDL_WINDOW_MAXIMIZED;
	}
	m_Window = SDL_CreateWindow(inOptions.Title.c_str(), place.x, place.y, place.w, place.h, inFlags);
}

bool WindowPlacement::IsFullScreen() const
{
	return (SDL_GetWindowFlags(m_Window) & SDL_WINDOW_FULLSCREEN) != 0;
}

bool WindowPlacement::TakesKey(const SDL_KeyboardEvent& inEvent)
{
	const SDL_Keycode key = inEvent.keysym.sym;
	const bool isWithAlt = (inEvent.keysym.mod & KMOD_ALT) != 0;
	const bool isClosing = isWithAlt && key == SDLK_F4;
	const bool isChanging = key == SDLK_F11 || (isWithAlt && (key == SDLK_RETURN || key == SDLK_KP_ENTER));
	if (isClosing)
	{
		Application::Quit();
	}
	m_HasToChange = m_HasToChange || (isChanging && inEvent.repeat == 0);
	return isClosing || isChanging;
}

void WindowPlacement::Step()
{
	if (std::exchange(m_HasToChange, false))
	{
		int x = 0;
		int y = 0;
		SDL_GetGlobalMouseState(&x, &y);
		IsFullScreen() ? ReturnToFrame() : FillDisplay();
		// SDL moves the pointer along with the window's corner, which may move it out of a small window.
		if (SDL_GetRelativeMouseMode() == SDL_FALSE)
		{
			SDL_WarpMouseGlobal(x, y);
		}
		Window::OnFullScreenChanged(IsFullScreen());
	}
}

void WindowPlacement::FillDisplay()
{
	SDL_Rect place;
	SDL_GetWindowPosition(m_Window, &place.x, &place.y);
	SDL_GetWindowSize(m_Window, &place.w, &place.h);
	SDL_Rect display = place;
	SDL_GetDisplayBounds(std::max(SDL_GetWindowDisplayIndex(m_Window), 0), &display);
	m_IsPlaceOurs = !HasFrame(m_Window);
	m_IsMaximized = (SDL_GetWindowFlags(m_Window) & SDL_WINDOW_MAXIMIZED) != 0;
	// The window manager may have enlarged the window already, with its own keys, without SDL noticing. Then the old
	// position stays.
	if (!SDL_RectEquals(&place, &display))
	{
		m_Place = place;
	}
	if (m_IsPlaceOurs)
	{
		// Without a window manager nothing enlarges the window, although SDL assumes so.
		SDL_SetWindowPosition(m_Window, display.x, display.y);
		SDL_SetWindowSize(m_Window, display.w, display.h);
	}
	SDL_SetWindowFullscreen(m_Window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void WindowPlacement::ReturnToFrame()
{
	SDL_SetWindowFullscreen(m_Window, 0);
	if (m_IsPlaceOurs)
	{
		SDL_SetWindowSize(m_Window, m_Place.w, m_Place.h);
		SDL_SetWindowPosition(m_Window, m_Place.x, m_Place.y);
	}
	if (m_IsMaximized)
	{
		SDL_MaximizeWindow(m_Window);
	}
}

} // namespace engine
