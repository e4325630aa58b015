/*
 * Holds one action's bindings and pressed state. The constructor fills the bindings through
 * LoadValues, which can be called again when they change.
 */
#include "game/input/actions/ButtonHolder.h"

#include "game/settings/controls/GameControlDescriptor.h"

namespace InputSystem
{

InputDefs::ButtonHolder::ButtonHolder(const Settings::GameControlDescriptor& inControl,
                                      TouchControls::ButtonBase* inButton)
    : m_ButtonType(inControl.Type()), m_Button(inButton)
{
	LoadValues(inControl);
}

// Leaves the action type, touch button and pressed state as they are.
void InputDefs::ButtonHolder::LoadValues(const Settings::GameControlDescriptor& inControl)
{
	m_KeyCode1 = inControl.KeyCode1();
	m_KeyCode2 = inControl.KeyCode2();
	m_JoystickAxis = inControl.JoyStickAxis1();
	m_JoyStickAxisMultiplier = inControl.JoyStickAxisMultiplier1();
	m_JoystickAxis2 = inControl.JoyStickAxis2();
	m_JoyStickAxisMultiplier2 = inControl.JoyStickAxisMultiplier2();
}

void InputDefs::ButtonHolder::SetIsButtonPressed(bool inIsPressed)
{
	if (m_IsButtonPressed != inIsPressed)
	{
		// Stored before the event, so a listener that reads IsButtonPressed sees the new state.
		m_IsButtonPressed = inIsPressed;
		FireButtonStateChanged(inIsPressed);
	}
}

// Sends the event even without a change and leaves the stored state alone.
void InputDefs::ButtonHolder::FireButtonStateChanged(bool inIsPressed) const
{
	OnButtonStateChanged({inIsPressed ? engine::TouchPhase::Began : engine::TouchPhase::Ended});
}

} // namespace InputSystem
