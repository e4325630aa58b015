#pragma once

#include "engine/input/InputSource.h"
#include "engine/window/KeyboardLayout.h"
#include "engine/window/RawMouse.h"
#include "engine/window/SdlGamepads.h"

#include <SDL2/SDL.h>

#include <functional>

namespace engine
{

// Input from SDL: keyboard, mouse, touch and gamepads.
class SdlInput final : public InputSource
{
public:
	using KeyTaker = std::function<bool(const SDL_KeyboardEvent&)>;

	// inResize is called when the window's size changes. Keys for which inTakesKey returns true are not passed on to
	// the game.
	SdlInput(SDL_Window& inWindow, std::function<void()> inResize, KeyTaker inTakesKey = {});

	void Feed(InputFeed& outFeed) override;
	void Rumble(float inStrength, double inSeconds) override { m_Gamepads.Rumble(inStrength, inSeconds); }
	bool CanRumble() const override { return m_Gamepads.CanRumble(); }
	void SetClipboard(const std::string& inText) override { SDL_SetClipboardText(inText.c_str()); }
	KeyCode KeyInLayout(KeyCode inKey) const override;
	// Handles the events of the window itself. Also called while another source provides the game's input.
	void HandleWindowEvents();

private:
	void HandleWindowEvent(int inEvent);
	void CaptureMouse(InputFeed& outFeed);
	SDL_Point Middle() const;
	void HandleKey(const SDL_KeyboardEvent& inEvent, InputFeed& outFeed) const;
	void HandleMouse(const SDL_Event& inEvent, InputFeed& outFeed) const;
	// For trying touch controls on a desktop computer.
	void HandleMouseAsFinger(const SDL_Event& inEvent, InputFeed& outFeed) const;
	void HandleFinger(const SDL_TouchFingerEvent& inEvent, InputFeed& outFeed) const;
	// Converts a position in the window, with y down, to pixels of Screen, with y up.
	Vector2 ToScreen(float inX, float inY) const;

	SDL_Window& m_Window;
	std::function<void()> m_Resize;
	KeyTaker m_TakesKey;
	KeyboardLayout m_Layout;
	RawMouse m_RawMouse;
	SdlGamepads m_Gamepads;
	int m_FramesWithoutFeed = 0;
	bool m_HasLostFocus = false; // since the last frame
	bool m_IsAway = false;       // another window has the focus
	Vector2 m_CaughtAt;          // pointer's position when it was locked
};

} // namespace engine
