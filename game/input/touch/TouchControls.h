#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

// Interfaces of the on-screen controls (touch controls), buttons and virtual joysticks, for the input manager.
namespace InputSystem::TouchControls
{

// Disabling it also blocks its action for keys and gamepads. An inactive object does not.
class ButtonBase : public engine::Component
{
public:
	// Updates the area of the screen in which it accepts touches.
	virtual void SetupTouchZone() = 0;
	virtual bool IsPressed() const = 0;
};

class JoyStickBase : public engine::Component
{
public:
	// Updates its layout.
	virtual void SetupJoystick() = 0;
	// Deflection of the movement stick; the look stick returns zero.
	virtual engine::Vector2 Position() const = 0;
	// Finger movement on the look stick since the last frame; the movement stick returns zero.
	virtual engine::Vector2 DeltaPosition() const = 0;
	// Whether the look stick was pressed hard or tapped twice, which fires the weapon.
	virtual bool IsDoingSpecialAction() const = 0;
};

} // namespace InputSystem::TouchControls
