#pragma once

#include "engine/input/InputSource.h"
#include "engine/window/KeyboardLayout.h"
#include "engine/window/RawMouse.h"
#include "engine/window/SdlGamepads.h"

#include <SDL2/SDL.h>

#include <functional>

namespace engine
{

// Tells the game of the keys, mouse, fingers and gamepads that SDL hears of.
class SdlInput final : public InputSource
{
public:
	using KeyTaker = std::function<bool(const SDL_KeyboardEvent&)>;

	// The function is called when the window has another size. The game does not hear of keys that somebody takes.
	SdlInput(SDL_Window& inWindow, std::function<void()> inResize, KeyTaker inTakesKey = {});

	void Feed(InputFeed& outFeed) override;
	void Rumble(float inStrength, double inSeconds) override { m_Gamepads.Rumble(inStrength, inSeconds); }
	bool CanRumble() const override { return m_Gamepads.CanRumble(); }
	void SetClipboard(const std::string& inText) override { SDL_SetClipboardText(inText.c_str()); }
	KeyCode KeyInLayout(KeyCode inKey) const override;
	// What concerns the window itself; also while somebody else feeds the game.
	void HandleWindowEvents();

private:
	void HandleWindowEvent(int inEvent);
	void CaptureMouse(InputFeed& outFeed);
	SDL_Point Middle() const;
	void HandleKey(const SDL_KeyboardEvent& inEvent, InputFeed& outFeed) const;
	void HandleMouse(const SDL_Event& inEvent, InputFeed& outFeed) const;
	// Where somebody tries a phone's controls at his desk.
	void HandleMouseAsFinger(const SDL_Event& inEvent, InputFeed& outFeed) const;
	void HandleFinger(const SDL_TouchFingerEvent& inEvent, InputFeed& outFeed) const;
	// From SDL's pixels, counted from above in the window, to the game's.
	Vector2 ToScreen(float inX, float inY) const;

	SDL_Window& m_Window;
	std::function<void()> m_Resize;
	KeyTaker m_TakesKey;
	KeyboardLayout m_Layout;
	RawMouse m_RawMouse;
	SdlGamepads m_Gamepads;
	int m_FramesWithoutFeed = 0;
	bool m_HasLostFocus = false; // since the last frame
	bool m_IsAway = false;       // he moves his mouse for another window
	Vector2 m_CaughtAt;          // pointer's position when it was locked
};

} // namespace engine
