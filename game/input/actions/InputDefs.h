#pragma once

#include "engine/input/Input.h"

namespace InputSystem
{

// The records in which the input manager reports.
class InputDefs
{
public:
	struct AxisInfo
	{
		float m_ActualValue = 0.0f; // -1 to 1
		float m_DeltaValue = 0.0f;  // its last change; 0 again once it stays the same
		// What the gamepad and the look stick alone say, not clamped. The mouse isn't in it.
		float m_JoystickRawValue = 0.0f;
	};

	// Right and forward or up are positive.
	struct DoubleAxisInfo
	{
		AxisInfo m_AxisHorizontal;
		AxisInfo m_AxisVertical;
	};

	// `Began` when an action was pressed; anything else is a release.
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
