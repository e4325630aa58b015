#pragma once

#include "game/input/actions/InputDefs.h"
#include "game/input/touch/TouchControls.h"
#include "game/settings/controls/ActionControlType.h"

#include "engine/core/Event.h"

#include <string>

namespace Settings
{
class GameControlDescriptor;
}

namespace InputSystem
{

// The state of one action, and everything that presses it.
class InputDefs::ButtonHolder final : public engine::Trackable
{
public:
	engine::Event<const ButtonStateInfo&> OnButtonStateChanged;

	explicit ButtonHolder(const Settings::GameControlDescriptor& inControl,
	                      TouchControls::ButtonBase* inButton = nullptr);

	// Takes over keys and axes; those of switched off gamepads read as none.
	void LoadValues(const Settings::GameControlDescriptor& inControl);

	bool IsButtonPressed() const { return m_IsButtonPressed; }
	// Tells the listeners when it is a change.
	void SetIsButtonPressed(bool inIsPressed);
	void FireButtonStateChanged(bool inIsPressed) const;

	Settings::ActionControlType m_ButtonType;
	engine::Ref<TouchControls::ButtonBase> m_Button;
	engine::KeyCode m_KeyCode1 = engine::KeyCode::None;
	engine::KeyCode m_KeyCode2 = engine::KeyCode::None;
	std::string m_JoystickAxis;
	int m_JoyStickAxisMultiplier = 0;
	std::string m_JoystickAxis2;
	int m_JoyStickAxisMultiplier2 = 0;
	bool m_IsEnabled = true;           // whether the input manager reads it at all
	bool m_IsShown = true;             // its control on the screen, also one that comes later
	bool m_IsVirtuallyPressed = false; // by code rather than by a device

private:
	bool m_IsButtonPressed = false;
};

} // namespace InputSystem
