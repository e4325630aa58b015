#pragma once

#include "engine/input/KeyCode.h"
#include "engine/maths/Vector.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{

struct InputEvent;

// Receives the input events since the last frame, in order. No press gets lost if a key or finger goes down and up
// within one frame: the release is delayed to the next.
class InputFeed
{
public:
	explicit InputFeed(std::vector<InputEvent>& outEvents) : m_Events(outEvents) {}

	// Mouse and gamepad buttons are keys, too. Don't report a touch as a mouse as well. A button of "any gamepad"
	// counts as the first gamepad's.
	void SetKey(KeyCode inKey, bool inIsDown);
	// A stick or trigger keeps its value until the next call; -1 to 1, without a dead zone. A push that ends within one
	// frame is still seen. Axes of the first gamepad: 1 and 2 the left stick, 3 both triggers (left positive, right
	// negative), 4 and 5 the right stick, 6 and 7 the directional pad, 9 and 10 the left and the right trigger. Right
	// and down are positive, but on axis 7 up. Buttons: 0 to 3 A, B, X and Y, 4 and 5 the shoulders, 6 back, 7 start, 8
	// and 9 the sticks.
	void SetAxis(std::string_view inName, float inValue);
	// The movement is in mouse steps, right and down positive, and also counts while the cursor is locked. If
	// inIsTurning is false, it only moves the cursor and doesn't affect the axes.
	void MoveMouse(Vector2 inPosition, Vector2 inMovement, bool inIsTurning = true);
	void TurnWheel(float inNotches); // away from the player is positive
	// Text as composed by the system, whatever keys that took.
	void TypeText(std::string inText);

	// Positions are in pixels from the lower left corner.
	void BeginTouch(int inFingerId, Vector2 inPosition, float inPressure = 1.0f);
	void MoveTouch(int inFingerId, Vector2 inPosition, float inPressure = 1.0f);
	void EndTouch(int inFingerId, bool inIsCanceled = false);

	// The first gamepad is 1. An empty name unplugs it and releases its buttons and axes.
	void SetGamepad(int inGamepad, std::string inName);

	// For a window that has lost the focus: releases keys and sticks, and cancels touches.
	void ReleaseAll();

private:
	std::vector<InputEvent>& m_Events;
};

// Provides input events. Polled at the start of each frame. Unregisters itself when it is destroyed.
class InputSource
{
public:
	InputSource() = default;
	InputSource(const InputSource&) = delete;
	InputSource& operator=(const InputSource&) = delete;
	virtual ~InputSource();
	virtual void Feed(InputFeed& outFeed) = 0;
	// Vibrates the first gamepad, if it supports that. The strength is 0 to 1.
	virtual void Rumble(float /*inStrength*/, double /*inSeconds*/) {}
	virtual bool CanRumble() const { return false; }
	virtual void SetClipboard(const std::string& /*inText*/) {}
	virtual KeyCode KeyInLayout(KeyCode inKey) const { return inKey; }
};

} // namespace engine
