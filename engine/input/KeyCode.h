#pragma once

#include "engine/core/EnumNames.h"

#include <string>
#include <string_view>

namespace engine
{

// Keys, mouse buttons and gamepad buttons. Don't change names or numbers: settings files store the names, and other
// code computes with the numbers.
enum class KeyCode : int
{
	None = 0,
	Backspace = 8,
	Tab = 9,
	Return = 13,
	Pause = 19,
	Escape = 27,
	Space = 32,
	Quote = 39,
	Comma = 44,
	Minus = 45,
	Period = 46,
	Slash = 47,
	Digit0 = 48,
	Digit1,
	Digit2,
	Digit3,
	Digit4,
	Digit5,
	Digit6,
	Digit7,
	Digit8,
	Digit9,
	Semicolon = 59,
	Equals = 61,
	LeftBracket = 91,
	Backslash = 92,
	RightBracket = 93,
	BackQuote = 96,
	A = 97,
	B,
	C,
	D,
	E,
	F,
	G,
	H,
	I,
	J,
	K,
	L,
	M,
	N,
	O,
	P,
	Q,
	R,
	S,
	T,
	U,
	V,
	W,
	X,
	Y,
	Z,
	Delete = 127,
	Keypad0 = 256,
	Keypad1,
	Keypad2,
	Keypad3,
	Keypad4,
	Keypad5,
	Keypad6,
	Keypad7,
	Keypad8,
	Keypad9,
	KeypadPeriod,
	KeypadDivide,
	KeypadMultiply,
	KeypadMinus,
	KeypadPlus,
	KeypadEnter,
	UpArrow = 273,
	DownArrow,
	RightArrow,
	LeftArrow,
	Insert,
	Home,
	End,
	PageUp,
	PageDown,
	F1 = 282,
	F2,
	F3,
	F4,
	F5,
	F6,
	F7,
	F8,
	F9,
	F10,
	F11,
	F12,
	NumLock = 300,
	CapsLock,
	ScrollLock,
	RightShift = 303,
	LeftShift,
	RightControl,
	LeftControl,
	RightAlt,
	LeftAlt,
	MouseLeft = 323,
	MouseRight,
	MouseMiddle,
	Mouse4,
	Mouse5,
	Mouse6,
	Mouse7,
	// Buttons of any gamepad: "GamepadButton0" to 19. Each gamepad's own twenty buttons follow: "Gamepad1Button0" is
	// 350, "Gamepad2Button0" 370. See `GamepadKey`.
	GamepadButton0 = 330
};

template <>
struct EnumRange<KeyCode>
{
	static constexpr int MIN = 0;
	static constexpr int MAX = 330;
};

inline constexpr int MAX_GAMEPADS = 8;
inline constexpr int GAMEPAD_BUTTONS = 20;
inline constexpr int KEY_CODE_COUNT = 350 + MAX_GAMEPADS * GAMEPAD_BUTTONS;

// Gamepads count from 1, 0 is any of them; buttons count from 0.
constexpr KeyCode GamepadKey(int inGamepad, int inButton)
{
	return static_cast<KeyCode>(330 + inGamepad * GAMEPAD_BUTTONS + inButton);
}
constexpr bool IsMouseButton(KeyCode inKey)
{
	return inKey >= KeyCode::MouseLeft && inKey <= KeyCode::Mouse7;
}
constexpr bool IsGamepadButton(KeyCode inKey)
{
	return inKey >= KeyCode::GamepadButton0;
}

// Returns "None" for an invalid number.
std::string KeyCodeName(KeyCode inKey);
// Returns `None` for an unknown name.
KeyCode KeyCodeFromName(std::string_view inName);

} // namespace engine
