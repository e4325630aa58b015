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

// State of one input action, with its key bindings, axis and touch button.
class InputDefs::ButtonHolder final : public engine::Trackable
{
public:
	engine::Event<const ButtonStateInfo&> OnButtonStateChanged;

	explicit ButtonHolder(const Settings::GameControlDescriptor& inControl,
	                      TouchControls::ButtonBase* inButton = nullptr);

	// Takes over the key and axis bindings. Those of disabled gamepads read as empty.
	void LoadValues(const Settings::GameControlDescriptor& inControl);

	bool IsButtonPressed() const { return m_IsButtonPressed; }
	// Notifies the listeners if the state changes.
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
	bool m_IsEnabled = true;           // whether the input manager reads this action
	bool m_IsShown = true;             // shows its touch control, even one added later
	bool m_IsVirtuallyPressed = false; // pressed by code, not by a device

private:
	bool m_IsButtonPressed = false;
};

} // namespace InputSystem
