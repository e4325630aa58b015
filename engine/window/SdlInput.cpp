#include "engine/window/SdlInput.h"

#include "engine/core/Application.h"
#include "engine/core/Device.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"

#include <iterator>
#include <utility>

namespace engine
{

namespace
{

struct KeyPair
{
	SDL_Keycode Sdl;
	KeyCode Key;
};

// Letters, digits and punctuation have the same codes in SDL and KeyCode.
constexpr KeyPair KEYS[] = {
    {SDLK_KP_PERIOD, KeyCode::KeypadPeriod},
    {SDLK_KP_DIVIDE, KeyCode::KeypadDivide},
    {SDLK_KP_MULTIPLY, KeyCode::KeypadMultiply},
    {SDLK_KP_MINUS, KeyCode::KeypadMinus},
    {SDLK_KP_PLUS, KeyCode::KeypadPlus},
    {SDLK_KP_ENTER, KeyCode::KeypadEnter},
    {SDLK_KP_0, KeyCode::Keypad0},
    {SDLK_UP, KeyCode::UpArrow},
    {SDLK_DOWN, KeyCode::DownArrow},
    {SDLK_RIGHT, KeyCode::RightArrow},
    {SDLK_LEFT, KeyCode::LeftArrow},
    {SDLK_INSERT, KeyCode::Insert},
    {SDLK_HOME, KeyCode::Home},
    {SDLK_END, KeyCode::End},
    {SDLK_PAGEUP, KeyCode::PageUp},
    {SDLK_PAGEDOWN, KeyCode::PageDown},
    {SDLK_NUMLOCKCLEAR, KeyCode::NumLock},
    {SDLK_CAPSLOCK, KeyCode::CapsLock},
    {SDLK_SCROLLLOCK, KeyCode::ScrollLock},
    {SDLK_PAUSE, KeyCode::Pause},
    {SDLK_RSHIFT, KeyCode::RightShift},
    {SDLK_LSHIFT, KeyCode::LeftShift},
    {SDLK_RCTRL, KeyCode::RightControl},
    {SDLK_LCTRL, KeyCode::LeftControl},
    {SDLK_RALT, KeyCode::RightAlt},
    {SDLK_LALT, KeyCode::LeftAlt},
    // The back button of a phone.
    {SDLK_AC_BACK, KeyCode::Escape},
};

KeyCode Offset(KeyCode inFirst, int inSteps)
{
	return static_cast<KeyCode>(static_cast<int>(inFirst) + inSteps);
}

KeyCode ToKey(SDL_Keycode inKey)
{
	if (inKey >= SDLK_F1 && inKey <= SDLK_F12)
	{
		return Offset(KeyCode::F1, inKey - SDLK_F1);
	}
	if (inKey >= SDLK_KP_1 && inKey <= SDLK_KP_9)
	{
		return Offset(KeyCode::Keypad1, inKey - SDLK_KP_1);
	}
	for (const KeyPair& pair : KEYS)
	{
		if (pair.Sdl == inKey)
		{
			return pair.Key;
		}
	}
	const bool isKnown = inKey > 0 && inKey < 128 && !EnumName(static_cast<KeyCode>(inKey)).empty();
	return isKnown ? static_cast<KeyCode>(inKey) : KeyCode::None;
}

// Letters and digits count by their position on the keyboard, whatever the player's layout has there.
KeyCode ToKey(const SDL_Keysym& inKey)
{
	const SDL_Scancode place = inKey.scancode;
	if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z)
	{
		return Offset(KeyCode::A, place - SDL_SCANCODE_A);
	}
	if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9)
	{
		return Offset(KeyCode::Digit1, place - SDL_SCANCODE_1);
	}
	if (place == SDL_SCANCODE_0)
	{
		return KeyCode::Digit0;
	}
	// On a Dvorak layout, the comma's position types W. It must not count as a second W.
	const bool isSecond = inKey.sym >= SDLK_a && inKey.sym <= SDLK_z && place != SDL_SCANCODE_UNKNOWN;
	return isSecond ? KeyCode::None : ToKey(inKey.sym);
}

constexpr KeyCode MOUSE_BUTTONS[] = {KeyCode::None,       KeyCode::MouseLeft, KeyCode::MouseMiddle,
                                     KeyCode::MouseRight, KeyCode::Mouse4,    KeyCode::Mouse5};

} // namespace

SdlInput::SdlInput(SDL_Window& inWindow, std::function<void()> inResize, KeyTaker inTakesKey)
    : m_Window(inWindow), m_Resize(std::move(inResize)), m_TakesKey(std::move(inTakesKey)), m_RawMouse(inWindow)
{
	Input::SetSource(this);
}

void SdlInput::HandleWindowEvents()
{
	SDL_PumpEvents();
	SDL_Event event;
	while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_QUIT, SDL_WINDOWEVENT) > 0)
	{
		if (event.type == SDL_QUIT || event.type == SDL_APP_TERMINATING)
		{
			Application::Quit();
		}
		else if (event.type == SDL_APP_WILLENTERBACKGROUND || event.type == SDL_APP_DIDENTERFOREGROUND)
		{
			Application::OnPaused(event.type == SDL_APP_WILLENTERBACKGROUND);
		}
		else if (event.type == SDL_WINDOWEVENT)
		{
			HandleWindowEvent(event.window.event);
		}
	}
	// While a script provides the input, nothing reads mouse events, and they would fill SDL's event queue.
	constexpr int FRAMES = 60;
	if (++m_FramesWithoutFeed > FRAMES)
	{
		SDL_FlushEvent(SDL_MOUSEMOTION);
	}
}

void SdlInput::HandleWindowEvent(int inEvent)
{
	if (inEvent == SDL_WINDOWEVENT_SIZE_CHANGED || inEvent == SDL_WINDOWEVENT_DISPLAY_CHANGED)
	{
		m_Resize();
	}
	else if (inEvent == SDL_WINDOWEVENT_FOCUS_LOST || inEvent == SDL_WINDOWEVENT_FOCUS_GAINED)
	{
		const bool isLost = inEvent == SDL_WINDOWEVENT_FOCUS_LOST;
		m_HasLostFocus = m_HasLostFocus || isLost;
		m_IsAway = isLost;
		Application::OnFocused(!isLost);
	}
	// Uses the window's state instead of the event: window managers differ in which events they send, and in their
	// order.
	Frame::SetHidden((SDL_GetWindowFlags(&m_Window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) != 0);
}

SDL_Point SdlInput::Middle() const
{
	SDL_Point size;
	SDL_GetWindowSize(&m_Window, &size.x, &size.y);
	return {size.x / 2, size.y / 2};
}

void SdlInput::CaptureMouse(InputFeed& outFeed)
{
	const bool isCaught = Input::IsCursorLocked() && !Device::IsMobile() && !m_IsAway;
	if ((SDL_GetRelativeMouseMode() == SDL_TRUE) == isCaught)
	{
		return;
	}
	m_CaughtAt = isCaught ? Input::MousePosition() : m_CaughtAt;
	SDL_SetRelativeMouseMode(isCaught ? SDL_TRUE : SDL_FALSE);
	m_RawMouse.SetListening(isCaught);
	if (!isCaught && m_IsAway)
	{
		// The pointer stays where it is in the other window, and SDL does not report its position until it moves.
		SDL_Point place;
		SDL_Point corner;
		SDL_GetGlobalMouseState(&place.x, &place.y);
		SDL_GetWindowPosition(&m_Window, &corner.x, &corner.y);
		outFeed.MoveMouse(ToScreen(static_cast<float>(place.x - corner.x), static_cast<float>(place.y - corner.y)), {},
		                  false);
	}
	else if (!isCaught)
	{
		// Moves the pointer to the centre of the window. Otherwise it might be on a button, which the player's next
		// shot would press.
		SDL_ShowCursor(SDL_DISABLE); // Wayland only moves hidden pointers
		SDL_ClearError();
		SDL_WarpMouseInWindow(&m_Window, Middle().x, Middle().y);
		if (*SDL_GetError() != '\0')
		{
			// SDL's Wayland driver can't move the pointer, and reports a wrong position until the next movement.
			outFeed.MoveMouse(m_CaughtAt, {}, false);
		}
	}
}

void SdlInput::Feed(InputFeed& outFeed)
{
	m_FramesWithoutFeed = 0;
	m_Layout.Follow(m_Window);
	HandleWindowEvents();
	const bool hasLeft = std::exchange(m_HasLostFocus, false);
	if (hasLeft)
	{
		outFeed.ReleaseAll();
	}
	CaptureMouse(outFeed);
	// The pointer would cover the image while the player uses a gamepad.
	SDL_ShowCursor(Input::UsesGamepad() ? SDL_DISABLE : SDL_ENABLE);
	if ((SDL_IsTextInputActive() == SDL_TRUE) != Input::IsTextInputEnabled())
	{
		Input::IsTextInputEnabled() ? SDL_StartTextInput() : SDL_StopTextInput();
	}
	// A pointer that was just freed has its new position in this frame already. Window events that arrive meanwhile
	// must stay in the queue for the next frame, or they would be lost.
	SDL_PumpEvents();
	SDL_Event event;
	while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_WINDOWEVENT + 1, SDL_LASTEVENT) > 0)
	{
		// Without a window manager, nothing returns the focus to the window. But key and button presses arrive here
		// again, so take it back then.
		if (m_IsAway && !hasLeft && (event.type == SDL_KEYDOWN || event.type == SDL_MOUSEBUTTONDOWN))
		{
			SDL_SetWindowInputFocus(&m_Window);
		}
		if (event.type == SDL_TEXTINPUT)
		{
			outFeed.TypeText(event.text.text);
		}
		if (event.type == SDL_KEYDOWN && m_TakesKey && m_TakesKey(event.key))
		{
			continue;
		}
		if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP)
		{
			HandleKey(event.key, outFeed);
		}
		else if (event.type >= SDL_MOUSEMOTION && event.type <= SDL_MOUSEWHEEL)
		{
			Device::IsMobile() ? HandleMouseAsFinger(event, outFeed) : HandleMouse(event, outFeed);
		}
		else if (event.type >= SDL_FINGERDOWN && event.type <= SDL_FINGERMOTION)
		{
			HandleFinger(event.tfinger, outFeed);
		}
		else if (event.type >= SDL_JOYDEVICEADDED && event.type <= SDL_CONTROLLERDEVICEREMOVED)
		{
			m_Gamepads.Handle(event, outFeed);
		}
	}
	if (const Vector2 way = m_RawMouse.TakeMotion(); way != Vector2{})
	{
		outFeed.MoveMouse(Input::MousePosition(), way);
	}
}

Vector2 SdlInput::ToScreen(float inX, float inY) const
{
	int width = 1;
	int height = 1;
	SDL_GetWindowSize(&m_Window, &width, &height);
	return {inX / static_cast<float>(width) * static_cast<float>(Screen::Width()),
	        (1.0f - inY / static_cast<float>(height)) * static_cast<float>(Screen::Height())};
}

void SdlInput::HandleKey(const SDL_KeyboardEvent& inEvent, InputFeed& outFeed) const
{
	if (inEvent.repeat == 0)
	{
		outFeed.SetKey(ToKey(inEvent.keysym), inEvent.state == SDL_PRESSED);
	}
}

KeyCode SdlInput::KeyInLayout(KeyCode inKey) const
{
	if (inKey < KeyCode::A || inKey > KeyCode::Z)
	{
		return inKey;
	}
	const int place = SDL_SCANCODE_A + static_cast<int>(inKey) - static_cast<int>(KeyCode::A);
	const SDL_Keycode printed = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(place));
	return printed >= SDLK_a && printed <= SDLK_z ? ToKey(printed) : inKey;
}

void SdlInput::HandleMouse(const SDL_Event& inEvent, InputFeed& outFeed) const
{
	if (inEvent.type == SDL_MOUSEMOTION)
	{
		const SDL_MouseMotionEvent& motion = inEvent.motion;
		// Unless the mouse is captured, it only turns the view while dragging.
		const bool isTurning = SDL_GetRelativeMouseMode() == SDL_TRUE || motion.state != 0;
		// Moving the pointer to the centre raises an event as well, which is not the player's movement.
		const bool isOfHand = isTurning || motion.x != Middle().x || motion.y != Middle().y;
		const Vector2 movement{static_cast<float>(motion.xrel), static_cast<float>(motion.yrel)};
		outFeed.MoveMouse(ToScreen(static_cast<float>(motion.x), static_cast<float>(motion.y)),
		                  isOfHand ? movement : Vector2{}, isTurning);
	}
	else if (inEvent.type == SDL_MOUSEWHEEL)
	{
		outFeed.TurnWheel(inEvent.wheel.preciseY);
	}
	else if (inEvent.button.button < std::size(MOUSE_BUTTONS))
	{
		outFeed.SetKey(MOUSE_BUTTONS[inEvent.button.button], inEvent.button.state == SDL_PRESSED);
	}
}

void SdlInput::HandleMouseAsFinger(const SDL_Event& inEvent, InputFeed& outFeed) const
{
	constexpr int FINGER = 0;
	const auto place = [this](Sint32 inX, Sint32 inY) {
		return ToScreen(static_cast<float>(inX), static_cast<float>(inY));
	};
	if (inEvent.type == SDL_MOUSEMOTION && (inEvent.motion.state & SDL_BUTTON_LMASK) != 0)
	{
		outFeed.MoveTouch(FINGER, place(inEvent.motion.x, inEvent.motion.y));
	}
	else if (inEvent.type == SDL_MOUSEBUTTONDOWN && inEvent.button.button == SDL_BUTTON_LEFT)
	{
		outFeed.BeginTouch(FINGER, place(inEvent.button.x, inEvent.button.y));
	}
	else if (inEvent.type == SDL_MOUSEBUTTONUP && inEvent.button.button == SDL_BUTTON_LEFT)
	{
		outFeed.EndTouch(FINGER);
	}
}

void SdlInput::HandleFinger(const SDL_TouchFingerEvent& inEvent, InputFeed& outFeed) const
{
	const auto finger = static_cast<int>(inEvent.fingerId);
	const Vector2 place{inEvent.x * static_cast<float>(Screen::Width()),
	                    (1.0f - inEvent.y) * static_cast<float>(Screen::Height())};
	const float pressure = inEvent.pressure > 0.0f ? inEvent.pressure : 1.0f;
	if (inEvent.type == SDL_FINGERDOWN)
	{
		outFeed.BeginTouch(finger, place, pressure);
	}
	else if (inEvent.type == SDL_FINGERMOTION)
	{
		outFeed.MoveTouch(finger, place, pressure);
	}
	else
	{
		outFeed.EndTouch(finger);
	}
}

} // namespace engine
