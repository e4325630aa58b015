#include "engine/input/Input.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/InputEvent.h"
#include "engine/input/InputSource.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <cmath>
#include <functional>
#include <optional>
#include <set>
#include <utility>

namespace engine
{

namespace
{

using Kind = InputEvent::Kind;

// Worn sticks don't return exactly to their centre, and any value but 0 counts as intended.
constexpr float DEAD_ZONE = 0.15f;
// A stick that is pushed along one axis is never exactly at the centre of the other. Fraction of the push.
constexpr float DEAD_ZONE_ACROSS = 0.1f;
// Smoothing of sticks and triggers, in full deflections per second.
constexpr float FOLLOW_SPEED = 15.0f;
// Smaller values are accidental, and don't change which device counts as used.
constexpr float MEANT_STICK = 0.5f;
constexpr float MEANT_MOVEMENT = 3.0f; // mouse steps per frame
// Axis value for one step of the mouse.
constexpr float MOUSE_STEP = 0.05f;

struct AxisState
{
	enum class Way
	{
		Stick,
		Movement, // of this frame only
		Buttons
	};

	std::string_view Name;
	std::string_view Across{}; // the stick's other axis; empty for triggers and the directional pad
	Way What = Way::Stick;
	std::array<KeyCode, 2> Keys{};

	float Told = 0.0f; // by the device; movements are summed per frame
	// A push or release since the last frame that may be over already. It is shown for one frame, so that it isn't
	// missed.
	std::optional<float> Passed = std::nullopt;
	float Raw = 0.0f;
	float Smoothed = 0.0f;
};

struct State
{
	InputSource* Source = nullptr;
	std::vector<InputEvent> Events; // begins with those delayed from the last frame

	std::bitset<KEY_CODE_COUNT> Held;
	std::bitset<KEY_CODE_COUNT> Changed; // in this frame
	std::vector<Touch> Touches;
	Vector2 MousePosition;
	Vector2 MouseMovement; // in this frame, including plain cursor movement
	std::string TypedText;
	bool IsTextInputEnabled = false;
	std::vector<std::string> Gamepads;
	std::optional<bool> UsesGamepad; // unset until a device has been used
	bool IsCursorLocked = false;
	std::string Clipboard;

	std::array<AxisState, 18> Axes{{
	    {.Name = "Joy1 Axis 1", .Across = "Joy1 Axis 2"},
	    {.Name = "Joy1 Axis 2", .Across = "Joy1 Axis 1"},
	    {.Name = "Joy1 Axis 3"},
	    {.Name = "Joy1 Axis 4", .Across = "Joy1 Axis 5"},
	    {.Name = "Joy1 Axis 5", .Across = "Joy1 Axis 4"},
	    {.Name = "Joy1 Axis 6"},
	    {.Name = "Joy1 Axis 7"},
	    {.Name = "Joy1 Axis 8"},
	    {.Name = "Joy1 Axis 9"},
	    {.Name = "Joy1 Axis 10"},
	    {.Name = "Joy1 Axis 11"},
	    {.Name = "Mouse X", .What = AxisState::Way::Movement},
	    {.Name = "Mouse Y", .What = AxisState::Way::Movement},
	    {.Name = "Mouse ScrollWheel", .What = AxisState::Way::Movement},
	    {.Name = "Mouse Left", .What = AxisState::Way::Buttons, .Keys = {KeyCode::MouseLeft}},
	    {.Name = "Mouse Right", .What = AxisState::Way::Buttons, .Keys = {KeyCode::MouseRight}},
	    {.Name = "Mouse Middle", .What = AxisState::Way::Buttons, .Keys = {KeyCode::MouseMiddle}},
	    {.Name = "Cancel", .What = AxisState::Way::Buttons, .Keys = {KeyCode::Escape, GamepadKey(0, 1)}},
	}};
};

State& TheState()
{
	static State state;
	return state;
}

AxisState* FindAxis(std::string_view inName)
{
	State& state = TheState();
	const auto found = std::find_if(state.Axes.begin(), state.Axes.end(),
	                                [inName](const AxisState& inAxis) { return inAxis.Name == inName; });
	if (found == state.Axes.end())
	{
		// Reported once, because a player's settings may name it in every frame.
		static std::set<std::string, std::less<>> reported;
		if (!inName.empty() && reported.emplace(inName).second)
		{
			Log::Warning("There is no input axis '" + std::string(inName) + "'");
		}
		return nullptr;
	}
	return &*found;
}

void AddMovement(std::string_view inAxis, float inMovement)
{
	FindAxis(inAxis)->Told += inMovement;
}

Touch* FindTouch(int inFingerId)
{
	std::vector<Touch>& touches = TheState().Touches;
	const auto found = std::find_if(touches.begin(), touches.end(),
	                                [inFingerId](const Touch& inTouch) { return inTouch.FingerId == inFingerId; });
	return found == touches.end() ? nullptr : &*found;
}

bool IsOver(const Touch& inTouch)
{
	return inTouch.Phase == TouchPhase::Ended || inTouch.Phase == TouchPhase::Canceled;
}

bool IsAboutKey(const InputEvent& inEvent)
{
	return inEvent.What == Kind::KeyDown || inEvent.What == Kind::KeyUp;
}

bool IsAboutTouch(const InputEvent& inEvent)
{
	return inEvent.What >= Kind::TouchBegan && inEvent.What <= Kind::TouchCanceled;
}

// Returns what a value exceeds the dead zone by, scaled so that 1 stays 1.
float Beyond(float inDeadZone, float inValue)
{
	const float size = std::max(0.0f, std::abs(inValue) - inDeadZone) / (1.0f - inDeadZone);
	return std::copysign(size, inValue);
}

// Radial dead zone: one for each axis alone would turn gentle diagonal pushes into horizontal or vertical ones.
float WithoutDeadZone(const AxisState& inAxis)
{
	const AxisState* across = FindAxis(inAxis.Across);
	const float push = std::hypot(inAxis.Told, across != nullptr ? across->Told : 0.0f);
	if (push <= DEAD_ZONE)
	{
		return 0.0f;
	}
	const float part = Beyond(DEAD_ZONE_ACROSS, inAxis.Told / push);
	return std::clamp(part * Beyond(DEAD_ZONE, push), -1.0f, 1.0f);
}

void HandleStick(AxisState& outAxis, float inValue)
{
	const float before = WithoutDeadZone(outAxis);
	const bool isNews = (before == 0.0f) != (outAxis.Raw == 0.0f);
	if (isNews && std::abs(before) >= std::abs(outAxis.Passed.value_or(0.0f)))
	{
		outAxis.Passed = before;
	}
	outAxis.Told = std::clamp(inValue, -1.0f, 1.0f);
}

// Triggers and the directional pad are used as buttons, too, so each push is visible for a frame. Stick values are not
// queued like keys, or a trembling stick would lag behind.
float TakeStickValue(AxisState& outAxis)
{
	const float now = WithoutDeadZone(outAxis);
	const bool isAsBefore = (now == 0.0f) == (outAxis.Raw == 0.0f) && now * outAxis.Raw >= 0.0f;
	const std::optional<float> passed = std::exchange(outAxis.Passed, std::nullopt);
	return isAsBefore ? passed.value_or(now) : now;
}

// A key or finger changes only once per frame, so that no change is missed. Later events are delayed to the next frame.
bool MustWait(const InputEvent& inEvent, const std::vector<InputEvent>& inWaiting)
{
	// The pointer stays where it has clicked, or the click would miss if it moves on in the same frame.
	const bool isPointer = inEvent.What == Kind::Mouse && inEvent.Value == 0.0f;
	if (isPointer)
	{
		return MustWait({.What = Kind::KeyUp, .Subject = static_cast<int>(KeyCode::MouseLeft)}, inWaiting);
	}
	const bool isAboutKey = IsAboutKey(inEvent);
	if (!isAboutKey && !IsAboutTouch(inEvent))
	{
		return false;
	}
	const auto isSame = [&](const InputEvent& inOther) {
		return inOther.Subject == inEvent.Subject && (isAboutKey ? IsAboutKey(inOther) : IsAboutTouch(inOther));
	};
	if (std::any_of(inWaiting.begin(), inWaiting.end(), isSame))
	{
		return true;
	}
	if (isAboutKey)
	{
		return TheState().Changed[static_cast<std::size_t>(inEvent.Subject)];
	}
	const Touch* touch = FindTouch(inEvent.Subject);
	return touch != nullptr &&
	       (IsOver(*touch) || (touch->Phase == TouchPhase::Began && inEvent.What != Kind::TouchMoved));
}

void SetKey(std::size_t inKey, bool inIsDown)
{
	State& state = TheState();
	if (state.Held[inKey] != inIsDown)
	{
		state.Held[inKey] = inIsDown;
		state.Changed[inKey] = true;
	}
}

void HandleTouch(const InputEvent& inEvent)
{
	Touch* touch = FindTouch(inEvent.Subject);
	if (touch == nullptr)
	{
		if (inEvent.What == Kind::TouchBegan)
		{
			TheState().Touches.push_back({.FingerId = inEvent.Subject,
			                              .Position = inEvent.Position,
			                              .Phase = TouchPhase::Began,
			                              .Pressure = inEvent.Value});
		}
		return;
	}
	if (inEvent.What == Kind::TouchEnded || inEvent.What == Kind::TouchCanceled)
	{
		touch->Phase = inEvent.What == Kind::TouchEnded ? TouchPhase::Ended : TouchPhase::Canceled;
		return;
	}
	touch->Delta += inEvent.Position - touch->Position;
	touch->Position = inEvent.Position;
	touch->Pressure = inEvent.Value;
	if (touch->Phase == TouchPhase::Stationary && touch->Delta.SquaredLength() > 0.0f)
	{
		touch->Phase = TouchPhase::Moved;
	}
}

void ReleaseKeys(std::size_t inFirst, std::size_t inEnd)
{
	for (std::size_t key = inFirst; key < inEnd; ++key)
	{
		SetKey(key, false);
	}
}

void ReleaseSticks()
{
	for (AxisState& axis : TheState().Axes)
	{
		axis.Told = 0.0f;
		axis.Passed.reset();
	}
}

void SetGamepad(int inGamepad, const std::string& inName)
{
	if (inGamepad < 1 || inGamepad > MAX_GAMEPADS)
	{
		return;
	}
	std::vector<std::string>& gamepads = TheState().Gamepads;
	const std::size_t place = static_cast<std::size_t>(inGamepad) - 1;
	if (place >= gamepads.size())
	{
		gamepads.resize(place + 1);
	}
	gamepads[place] = inName;
	if (inName.empty())
	{
		ReleaseKeys(static_cast<std::size_t>(GamepadKey(inGamepad, 0)),
		            static_cast<std::size_t>(GamepadKey(inGamepad + 1, 0)));
		if (inGamepad == 1)
		{
			ReleaseSticks();
		}
	}
}

void ReleaseAll()
{
	State& state = TheState();
	ReleaseKeys(0, KEY_CODE_COUNT);
	ReleaseSticks();
	for (Touch& touch : state.Touches)
	{
		touch.Phase = TouchPhase::Canceled;
	}
}

void NoteDevice(const InputEvent& inEvent)
{
	std::optional<bool>& usesGamepad = TheState().UsesGamepad;
	if (inEvent.What == Kind::KeyDown)
	{
		usesGamepad = IsGamepadButton(static_cast<KeyCode>(inEvent.Subject));
	}
	else if (inEvent.What == Kind::Axis && std::abs(inEvent.Value) > MEANT_STICK)
	{
		usesGamepad = true;
	}
	else if (inEvent.What == Kind::TouchBegan ||
	         (inEvent.What == Kind::Mouse && TheState().MouseMovement.Length() > MEANT_MOVEMENT))
	{
		usesGamepad = false;
	}
}

void Handle(const InputEvent& inEvent)
{
	State& state = TheState();
	state.MouseMovement += inEvent.Movement;
	NoteDevice(inEvent);
	switch (inEvent.What)
	{
	case Kind::KeyDown:
	case Kind::KeyUp:
		SetKey(static_cast<std::size_t>(inEvent.Subject), inEvent.What == Kind::KeyDown);
		break;
	case Kind::Axis:
		if (AxisState* axis = FindAxis(inEvent.Name))
		{
			HandleStick(*axis, inEvent.Value);
		}
		break;
	case Kind::Mouse:
		state.MousePosition = inEvent.Position;
		AddMovement("Mouse X", inEvent.Movement.X * inEvent.Value * MOUSE_STEP);
		AddMovement("Mouse Y", inEvent.Movement.Y * inEvent.Value * MOUSE_STEP);
		break;
	case Kind::Wheel:
		AddMovement("Mouse ScrollWheel", inEvent.Value);
		break;
	case Kind::Text:
		state.TypedText += state.IsTextInputEnabled ? inEvent.Name : std::string();
		break;
	case Kind::Gamepad:
		SetGamepad(inEvent.Subject, inEvent.Name);
		break;
	case Kind::ReleaseAll:
		ReleaseAll();
		break;
	default:
		HandleTouch(inEvent);
		break;
	}
}

void HandleEvents()
{
	State& state = TheState();
	std::vector<InputEvent> waiting;
	for (InputEvent& event : state.Events)
	{
		if (event.What == Kind::ReleaseAll)
		{
			waiting.clear();
		}
		if (MustWait(event, waiting))
		{
			waiting.push_back(std::move(event));
		}
		else
		{
			Handle(event);
		}
	}
	state.Events = std::move(waiting);
}

float Follow(float inFrom, float inTo)
{
	// Releases are not smoothed: a released trigger must not keep firing.
	if (inTo == 0.0f || inFrom * inTo < 0.0f)
	{
		inFrom = 0.0f;
	}
	const float step = FOLLOW_SPEED * Time::UnscaledDelta();
	return std::clamp(inTo, inFrom - step, inFrom + step);
}

void UpdateAxes()
{
	for (AxisState& axis : TheState().Axes)
	{
		if (axis.What == AxisState::Way::Stick)
		{
			axis.Raw = TakeStickValue(axis);
			axis.Smoothed = Follow(axis.Smoothed, axis.Raw);
			continue;
		}
		axis.Raw = axis.What == AxisState::Way::Movement
		               ? std::exchange(axis.Told, 0.0f)
		               : static_cast<float>(Input::IsHeld(axis.Keys[0]) || Input::IsHeld(axis.Keys[1]));
		axis.Smoothed = axis.Raw;
	}
}

// For a button of "any gamepad", checks all gamepads.
template <class Ask>
bool IsTrue(KeyCode inKey, Ask inAsk)
{
	const int number = static_cast<int>(inKey);
	if (number <= 0 || number >= KEY_CODE_COUNT)
	{
		return false;
	}
	if (!IsGamepadButton(inKey) || inKey >= GamepadKey(1, 0))
	{
		return inAsk(static_cast<std::size_t>(number));
	}
	for (int gamepad = 1; gamepad <= MAX_GAMEPADS; ++gamepad)
	{
		if (inAsk(static_cast<std::size_t>(number + gamepad * GAMEPAD_BUTTONS)))
		{
			return true;
		}
	}
	return false;
}

} // namespace

bool Input::IsHeld(KeyCode inKey)
{
	const State& state = TheState();
	return IsTrue(inKey, [&state](std::size_t inNumber) { return state.Held[inNumber]; });
}

bool Input::WentDown(KeyCode inKey)
{
	const State& state = TheState();
	return IsTrue(inKey, [&state](std::size_t inNumber) { return state.Changed[inNumber] && state.Held[inNumber]; });
}

bool Input::WentUp(KeyCode inKey)
{
	const State& state = TheState();
	return IsTrue(inKey, [&state](std::size_t inNumber) { return state.Changed[inNumber] && !state.Held[inNumber]; });
}

KeyCode Input::KeyInLayout(KeyCode inKey)
{
	const InputSource* source = TheState().Source;
	return source != nullptr ? source->KeyInLayout(inKey) : inKey;
}

float Input::Axis(std::string_view inName)
{
	const AxisState* axis = FindAxis(inName);
	return axis != nullptr ? axis->Smoothed : 0.0f;
}

float Input::RawAxis(std::string_view inName)
{
	const AxisState* axis = FindAxis(inName);
	return axis != nullptr ? axis->Raw : 0.0f;
}

void Input::ResetAxes()
{
	for (AxisState& axis : TheState().Axes)
	{
		axis.Raw = 0.0f;
		axis.Smoothed = 0.0f;
	}
}

const std::vector<Touch>& Input::Touches()
{
	return TheState().Touches;
}

Vector2 Input::MousePosition()
{
	return TheState().MousePosition;
}

const std::string& Input::TypedText()
{
	return TheState().TypedText;
}

void Input::SetTextInputEnabled(bool inIsWanted)
{
	TheState().IsTextInputEnabled = inIsWanted;
}

bool Input::IsTextInputEnabled()
{
	return TheState().IsTextInputEnabled;
}

const std::vector<std::string>& Input::GamepadNames()
{
	return TheState().Gamepads;
}

bool Input::UsesGamepad()
{
	const State& state = TheState();
	const bool hasGamepad = std::any_of(state.Gamepads.begin(), state.Gamepads.end(),
	                                    [](const std::string& inName) { return !inName.empty(); });
	return hasGamepad && state.UsesGamepad.value_or(true);
}

void Input::Rumble(float inStrength, double inSeconds)
{
	// A gamepad that the player doesn't use may lie on the table, where it would only make a noise.
	InputSource* source = TheState().Source;
	if (source != nullptr && UsesGamepad())
	{
		source->Rumble(inStrength, inSeconds);
	}
}

bool Input::CanRumble()
{
	const InputSource* source = TheState().Source;
	return source != nullptr && source->CanRumble();
}

const std::string& Input::Clipboard()
{
	return TheState().Clipboard;
}

void Input::SetClipboard(std::string inText)
{
	State& state = TheState();
	state.Clipboard = std::move(inText);
	if (state.Source != nullptr)
	{
		state.Source->SetClipboard(state.Clipboard);
	}
}

void Input::SetCursorLocked(bool inIsLocked)
{
	TheState().IsCursorLocked = inIsLocked;
}

bool Input::IsCursorLocked()
{
	return TheState().IsCursorLocked;
}

InputSource::~InputSource()
{
	if (TheState().Source == this)
	{
		Input::SetSource(nullptr);
	}
}

InputSource* Input::SetSource(InputSource* inSource)
{
	State& state = TheState();
	InputSource* const before = std::exchange(state.Source, inSource);
	state.Events.clear();
	InputFeed feed(state.Events);
	for (std::size_t i = 0; i < state.Gamepads.size(); ++i)
	{
		feed.SetGamepad(static_cast<int>(i) + 1, {});
	}
	feed.ReleaseAll();
	return before;
}

void Input::Step()
{
	State& state = TheState();
	state.Changed.reset();
	state.TypedText.clear();
	state.MouseMovement = {};
	std::erase_if(state.Touches, IsOver);
	for (Touch& touch : state.Touches)
	{
		touch.Phase = TouchPhase::Stationary;
		touch.Delta = {};
	}
	if (state.Source != nullptr)
	{
		InputFeed feed(state.Events);
		state.Source->Feed(feed);
	}
	HandleEvents();
	UpdateAxes();
}

} // namespace engine
