/*
 * Turns what an input source reports into a list of uniform event records that belongs to the
 * caller. Nothing is interpreted here: records are only appended, so the order of calls is the
 * order in which the list is read. The record's fields change meaning with its kind; Value, for
 * example, is a pressure for touches and a number of notches for the wheel.
 */
#include "engine/input/InputEvent.h"
#include "engine/input/InputSource.h"

namespace engine
{

using Kind = InputEvent::Kind;

void InputFeed::SetKey(KeyCode inKey, bool inIsDown)
{
	int key = static_cast<int>(inKey);
	// None is dropped as well. The highest valid code is 509, button 19 of gamepad 8.
	if (key <= 0 || key >= KEY_CODE_COUNT)
	{
		return;
	}
	// A button of any gamepad has a code from 330 to 349. Adding 20 makes it the first gamepad's:
	// 333 becomes 353.
	if (IsGamepadButton(inKey) && inKey < GamepadKey(1, 0))
	{
		key += GAMEPAD_BUTTONS;
	}
	m_Events.push_back({.What = inIsDown ? Kind::KeyDown : Kind::KeyUp, .Subject = key});
	// Keys may be delayed to the next frame, text never is. As text, the backspace keeps its position among the
	// letters.
	if (inKey == KeyCode::Backspace && inIsDown)
	{
		TypeText("\b");
	}
}

void InputFeed::SetAxis(std::string_view inName, float inValue)
{
	m_Events.push_back({.What = Kind::Axis, .Name = std::string(inName), .Value = inValue});
}

void InputFeed::MoveMouse(Vector2 inPosition, Vector2 inMovement, bool inIsTurning)
{
	// The flag travels in Value: 1 if the movement counts for the axes, 0 if not.
	const float share = inIsTurning ? 1.0f : 0.0f;
	m_Events.push_back({.What = Kind::Mouse, .Value = share, .Position = inPosition, .Movement = inMovement});
}

void InputFeed::TurnWheel(float inNotches)
{
	m_Events.push_back({.What = Kind::Wheel, .Value = inNotches});
}

void InputFeed::TypeText(std::string inText)
{
	m_Events.push_back({.What = Kind::Text, .Name = std::move(inText)});
}

void InputFeed::BeginTouch(int inFingerId, Vector2 inPosition, float inPressure)
{
	m_Events.push_back({.What = Kind::TouchBegan, .Subject = inFingerId, .Value = inPressure, .Position = inPosition});
}

void InputFeed::MoveTouch(int inFingerId, Vector2 inPosition, float inPressure)
{
	m_Events.push_back({.What = Kind::TouchMoved, .Subject = inFingerId, .Value = inPressure, .Position = inPosition});
}

void InputFeed::EndTouch(int inFingerId, bool inIsCanceled)
{
	m_Events.push_back({.What = inIsCanceled ? Kind::TouchCanceled : Kind::TouchEnded, .Subject = inFingerId});
}

void InputFeed::SetGamepad(int inGamepad, std::string inName)
{
	m_Events.push_back({.What = Kind::Gamepad, .Subject = inGamepad, .Name = std::move(inName)});
}

void InputFeed::ReleaseAll()
{
	m_Events.push_back({.What = Kind::ReleaseAll});
}

} // namespace engine
