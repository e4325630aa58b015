#pragma once

#include "game/hud/touch/Button.h"

namespace InputSystem::TouchControls
{

// Turns the player around after a double tap. There are two, for left and right, which share the side of the screen
// with the movement joystick.
class DoubleTapButton : public Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }

protected:
	void Handle3DTouch(const engine::Touch&) override {}
	void ResetButton(const engine::Touch& inTouch) override;
	using Button::ResetButton;
	void LatchFinger(const engine::Touch& inTouch) override;

	// Moves the button to the right side of the screen if the movement joystick is there.
	void PlaceAtRight(float inX);

private:
	// Of the last tap.
	double m_TimeStamp = 0.0;
	engine::Vector2 m_TouchPosition;
	engine::Vector2 m_TouchEndPosition;
};

class TurnLeftButton final : public DoubleTapButton
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
	void HandleCreated() override;
};

class TurnRightButton final : public DoubleTapButton
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
	void HandleCreated() override;
};

} // namespace InputSystem::TouchControls
