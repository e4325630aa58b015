#pragma once

#include "engine/input/Input.h"

namespace InputSystem
{

// Data types of the input manager's events.
class InputDefs
{
public:
	struct AxisInfo
	{
		float m_ActualValue = 0.0f; // -1 to 1
		float m_DeltaValue = 0.0f;  // change in the last frame; 0 while constant
		// Value of the gamepad and the look stick without the mouse, not clamped.
		float m_JoystickRawValue = 0.0f;
	};

	// Right, forward and up are positive.
	struct DoubleAxisInfo
	{
		AxisInfo m_AxisHorizontal;
		AxisInfo m_AxisVertical;
	};

	// `Began` when an action was pressed; any other phase is a release.
	struct ButtonStateInfo
	{
		engine::TouchPhase m_Phase = engine::TouchPhase::Began;
	};

	struct TouchStateInfo
	{
		int m_FingerId = -1;
		engine::Vector2 m_ActualPosition;
		engine::TouchPhase m_Phase = engine::TouchPhase::Began;
	};

	class ButtonHolder;
};

} // namespace InputSystem
