/*
 * Converts key codes to names and back. Ordinary keys use the enum's own names, whereas names of
 * gamepad buttons are composed from numbers, since most of their codes have no enumerator. Parsing
 * such a name composes it again for comparison, so the two directions must change together.
 */
#include "engine/input/KeyCode.h"

#include <charconv>

namespace engine
{

namespace
{

constexpr std::string_view GAMEPAD = "Gamepad";
constexpr std::string_view BUTTON = "Button";

// Removes the number at the start of the text and returns it, or -1 if there is none.
int TakeNumber(std::string_view& outText)
{
	// from_chars leaves the number untouched if it fails, so -1 remains when there are no digits
	// or too many for an int.
	int number = -1;
	const std::from_chars_result result = std::from_chars(outText.data(), outText.data() + outText.size(), number);
	outText.remove_prefix(static_cast<std::size_t>(result.ptr - outText.data()));
	return number;
}

KeyCode GamepadKeyFromName(std::string_view inName)
{
	std::string_view rest = inName.substr(GAMEPAD.size());
	// Without a number before "Button", the name means any gamepad, which is 0.
	const int gamepad = rest.starts_with(BUTTON) ? 0 : TakeNumber(rest);
	if (gamepad < 0 || gamepad > MAX_GAMEPADS || !rest.starts_with(BUTTON))
	{
		return KeyCode::None;
	}
	rest.remove_prefix(BUTTON.size());
	const int button = TakeNumber(rest);
	const KeyCode key = GamepadKey(gamepad, button);
	// Each key has only one spelling: "Gamepad01Button1" is invalid.
	return button >= 0 && button < GAMEPAD_BUTTONS && KeyCodeName(key) == inName ? key : KeyCode::None;
}

} // namespace

std::string KeyCodeName(KeyCode inKey)
{
	const int number = static_cast<int>(inKey);
	if (IsGamepadButton(inKey) && number < KEY_CODE_COUNT)
	{
		// Code 372 is place 42, so gamepad 2 and button 2: "Gamepad2Button2".
		const int place = number - static_cast<int>(KeyCode::GamepadButton0);
		const int gamepad = place / GAMEPAD_BUTTONS;
		return std::string(GAMEPAD) + (gamepad > 0 ? std::to_string(gamepad) : "") + std::string(BUTTON) +
		       std::to_string(place % GAMEPAD_BUTTONS);
	}
	const std::string_view name = EnumName(inKey);
	return std::string(name.empty() ? EnumName(KeyCode::None) : name);
}

KeyCode KeyCodeFromName(std::string_view inName)
{
	return inName.starts_with(GAMEPAD) ? GamepadKeyFromName(inName)
	                                   : EnumFromName<KeyCode>(inName).value_or(KeyCode::None);
}

} // namespace engine
