#pragma once

#include "engine/input/KeyCode.h"
#include "engine/maths/Vector.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{

struct InputEvent;

// Takes what happened to the devices since the last frame, in the order in which it happened. Nothing gets lost
// when a key or a finger goes down and up again within one frame: it is let go in the next.
class InputFeed
{
public:
	explicit InputFeed(std::vector<InputEvent>& outEvents) : m_Events(outEvents) {}

	// Mouse buttons and gamepad buttons are keys too. A touch must not show as a mouse as well. A button of any
	// gamepad counts as the first one's.
	void SetKey(KeyCode inKey, bool inIsDown);
	// A stick or trigger keeps its value until it is told anew, -1 to 1 and without any dead zone. What is pushed and
	// let go within one frame counts as pushed in it. The first gamepad's axes are: 1 and 2 the left stick, 3 the
	// triggers (left positive, right negative), 4 and 5 the right stick, 6 and 7 the directional pad; right and down
	// are positive, on axis 7 up. Its buttons are: 0 to 3 A, B, X and Y, 4 and 5 the shoulders, 6 back, 7 start, 8 and
	// 9 the sticks.
	void SetAxis(std::string_view inName, float inValue);
	// The movement in the mouse's own steps, right and down positive; it counts also while the cursor is locked. One
	// that only leads the pointer shows that he uses the mouse, but is on no axis.
	void MoveMouse(Vector2 inPosition, Vector2 inMovement, bool inIsTurning = true);
	void TurnWheel(float inNotches); // away from the player is positive
	// Letters as they are meant, whatever keys they took.
	void TypeText(std::string inText);

	// Positions are pixels from the lower left corner.
	void BeginTouch(int inFingerId, Vector2 inPosition, float inPressure = 1.0f);
	void MoveTouch(int inFingerId, Vector2 inPosition, float inPressure = 1.0f);
	void EndTouch(int inFingerId, bool inIsCanceled = false);

	// The first gamepad has number 1. An empty name unplugs it and lets go of its buttons and axes.
	void SetGamepad(int inGamepad, std::string inName);

	// The window lost the focus: keys go up, sticks return, fingers count as cancelled.
	void ReleaseAll();

private:
	std::vector<InputEvent>& m_Events;
};

// Asked once a frame, before everything else in it. Its end is also the end of being asked.
class InputSource
{
public:
	InputSource() = default;
	InputSource(const InputSource&) = delete;
	InputSource& operator=(const InputSource&) = delete;
	virtual ~InputSource();
	virtual void Feed(InputFeed& outFeed) = 0;
	// The first gamepad, if it can; the strength is 0 to 1.
	virtual void Rumble(float /*inStrength*/, double /*inSeconds*/) {}
	virtual bool CanRumble() const { return false; }
	virtual void SetClipboard(const std::string& /*inText*/) {}
	virtual KeyCode KeyInLayout(KeyCode inKey) const { return inKey; }
};

} // namespace engine
