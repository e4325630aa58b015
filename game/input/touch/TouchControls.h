#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

// What the input manager knows of the controls on the screen.
namespace InputSystem::TouchControls
{

// While it is disabled, its action can't be pressed by keys or gamepads either. An inactive object mutes nothing.
class ButtonBase : public engine::Component
{
public:
	// Finds out anew where on the screen it listens.
	virtual void SetupTouchZone() = 0;
	virtual bool IsPressed() const = 0;
};

class JoyStickBase : public engine::Component
{
public:
	// Lays itself out anew.
	virtual void SetupJoystick() = 0;
	// How far it is deflected; the look stick answers zero.
	virtual engine::Vector2 Position() const = 0;
	// How far the finger has moved since the last frame; the movement stick answers zero.
	virtual engine::Vector2 DeltaPosition() const = 0;
	// A hard press or a quick second tap on the look stick, which fires.
	virtual bool IsDoingSpecialAction() const = 0;
};

} // namespace InputSystem::TouchControls
