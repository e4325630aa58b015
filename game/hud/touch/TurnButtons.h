#pragma once

#include "game/hud/touch/Button.h"

namespace InputSystem::TouchControls
{

// Half of the screen that turns the player around by two quick taps on one place.
class DoubleTapButton : public Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }

protected:
	void Handle3DTouch(const engine::Touch&) override {}
	void ResetButton(const engine::Touch& inTouch) override;
	using Button::ResetButton;
	void LatchFinger(const engine::Touch& inTouch) override;

	// On the right of the screen when the movement stick is there.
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
