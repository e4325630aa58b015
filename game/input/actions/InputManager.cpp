#include "game/input/actions/InputManager.h"

#include "game/settings/controls/Controlls.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"

#include <algorithm>

namespace InputSystem
{

using Settings::Controlls;
using Settings::GameControlDescriptor;
using Action = Settings::ActionControlType;
using Locking = InputSystem::InputLocking;

namespace
{

bool CheckKey(engine::KeyCode inKey)
{
	// On a touch screen, taps may also be reported as clicks.
	const bool isIgnored = engine::IsMouseButton(inKey) && !engine::Input::Touches().empty();
	return !isIgnored && engine::Input::IsHeld(inKey);
}

bool CheckAxis(const std::string& inName, int inMultiplier)
{
	return !inName.empty() && engine::Input::Axis(inName) * static_cast<float>(inMultiplier) > 0.0f;
}

bool IsPressedByDevice(const InputDefs::ButtonHolder& inButton)
{
	return CheckKey(inButton.m_KeyCode1) || CheckKey(inButton.m_KeyCode2) || inButton.m_IsVirtuallyPressed ||
	       CheckAxis(inButton.m_JoystickAxis, inButton.m_JoyStickAxisMultiplier) ||
	       CheckAxis(inButton.m_JoystickAxis2, inButton.m_JoyStickAxisMultiplier2);
}

template <class T>
T* FindByName(std::string_view inName)
{
	for (T* component : engine::FindComponents<T>(true))
	{
		if (component->Holder().Name() == inName)
		{
			return component;
		}
	}
	return nullptr;
}

bool IsHeld(const GameControlDescriptor& inControl)
{
	return engine::Input::IsHeld(inControl.KeyCode1()) || engine::Input::IsHeld(inControl.KeyCode2());
}

} // namespace

void InputManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_JoystickLeft", &InputManager::m_JoystickLeft);
	outType.Field("m_JoystickRight", &InputManager::m_JoystickRight);
}

void InputManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	// The settings were loaded before the window could report gamepads.
	Controlls::JoystickUpdater();
	for (GameControlDescriptor& control : Controlls::GameControls)
	{
		m_Buttons.emplace_back(control);
		control.OnChange.Add(this, &InputManager::GameControlDescriptorOnChange);
	}
	m_Locking = std::make_unique<Locking>(m_Buttons, m_JoystickLeft.Get(), m_JoystickRight.Get());
	m_Locking->EnableExitButton(false);
}

void InputManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	m_JoystickLeft = nullptr;
	m_JoystickRight = nullptr;
	m_Locking = nullptr;
	m_Buttons.clear();
}

void InputManager::HandleStarted()
{
	StartTask(LayOutLater());
}

engine::Task InputManager::LayOutLater()
{
	// Only for on-screen controls that exist already. Those of later matches are laid out when they start.
	co_await engine::Seconds(2.0);
	ResetControllers();
}

void InputManager::HandleUpdate()
{
	Controlls::CheckForGamepads();
	ResetValues();
	HandleMovement();
	HandleLooking();
	for (std::size_t i = 0; i < m_Buttons.size(); ++i)
	{
		HandleButton(m_Buttons[i]);
	}
}

void InputManager::HandleButton(ButtonHolder& outButton)
{
	if (!outButton.m_IsEnabled)
	{
		if (outButton.m_ButtonType == Action::Fire || outButton.m_ButtonType == Action::Fire2)
		{
			ResetJoystickSpecialAction();
		}
		return;
	}
	bool isPressed = IsPressedByDevice(outButton);
	if (const TouchControls::ButtonBase* button = outButton.m_Button.Get())
	{
		isPressed = button->IsEnabled() && (isPressed || button->IsPressed());
	}
	outButton.SetIsButtonPressed(HandleJoystickSpecialAction(outButton, isPressed));
}

bool InputManager::UpdateAxis(float inValue, float inRawValue, InputDefs::AxisInfo& outAxis)
{
	outAxis.m_JoystickRawValue = inRawValue;
	const float delta = inValue - outAxis.m_ActualValue;
	const bool isToldOf = inValue != outAxis.m_ActualValue || outAxis.m_DeltaValue != 0.0f;
	outAxis.m_DeltaValue = delta;
	outAxis.m_ActualValue = inValue;
	return isToldOf;
}

float InputManager::GetVirtualAxisValue(const GameControlDescriptor& inNegative,
                                        const GameControlDescriptor& inPositive)
{
	return IsHeld(inNegative) ? -1.0f : IsHeld(inPositive) ? 1.0f : 0.0f;
}

// --- Actions ---

bool InputManager::RegisterButtonStateChanged(Action inType, ButtonStateChangedDelegate inCallback, bool)
{
	ButtonHolder* button = GetButton(inType);
	if (button != nullptr)
	{
		button->OnButtonStateChanged.Add(std::move(inCallback));
	}
	return button != nullptr;
}

bool InputManager::SafelyUnregisterButtonStateChanged(Action inType, const ButtonStateChangedDelegate& inCallback)
{
	ButtonHolder* button = GetButton(inType);
	if (button != nullptr)
	{
		button->OnButtonStateChanged.Remove(inCallback);
	}
	return button != nullptr;
}

InputDefs::ButtonHolder* InputManager::GetButton(Action inType)
{
	const auto found = std::find_if(m_Buttons.begin(), m_Buttons.end(),
	                                [inType](const ButtonHolder& inButton) { return inButton.m_ButtonType == inType; });
	return found != m_Buttons.end() ? &*found : nullptr;
}

bool InputManager::IsButtonPressed(Action inType)
{
	const ButtonHolder* button = GetButton(inType);
	return button != nullptr && button->IsButtonPressed();
}

void InputManager::GameControlDescriptorOnChange(const GameControlDescriptor& inControl)
{
	if (ButtonHolder* button = GetButton(inControl.Type()))
	{
		button->LoadValues(inControl);
	}
}

// --- On-screen controls ---

void InputManager::RegisterHUDControll(TouchControls::ButtonBase& inButton, Action inType)
{
	if (ButtonHolder* button = GetButton(inType))
	{
		button->m_Button = inButton;
		inButton.SetEnabled(button->m_IsShown);
	}
	if (inType == Action::Fire)
	{
		m_FireButton = inButton;
	}
	else if (inType == Action::Fire2)
	{
		m_Fire2Button = inButton;
	}
}

void InputManager::RegisterHUDControll(TouchControls::JoyStickBase& inJoystick, Action inType)
{
	if (inType >= Action::AimUp && inType <= Action::AimRight)
	{
		m_JoystickRight = inJoystick;
	}
	else if (inType >= Action::MoveForward && inType <= Action::MoveRight)
	{
		m_JoystickLeft = inJoystick;
	}
}

void InputManager::ResetInput()
{
	engine::Input::ResetAxes();
	ResetControllers();
}

void InputManager::ResetControllers()
{
	for (const auto& joystick : {m_JoystickLeft, m_JoystickRight})
	{
		if (joystick)
		{
			joystick->SetupJoystick();
		}
	}
	for (const ButtonHolder& button : m_Buttons)
	{
		if (button.m_Button)
		{
			button.m_Button->SetupTouchZone();
		}
	}
}

void InputManager::HandleTouches()
{
	if (TouchStateChanged.IsEmpty())
	{
		return;
	}
	for (const engine::Touch& touch : engine::Input::Touches())
	{
		const bool isFirst = std::exchange(m_FirstTouch, false);
		if (isFirst || touch.Phase != engine::TouchPhase::Stationary)
		{
			TouchStateChanged({touch.FingerId, touch.Position, isFirst ? engine::TouchPhase::Began : touch.Phase});
		}
	}
}

TouchControls::ButtonBase* InputManager::GetButton(std::string_view inName)
{
	return FindByName<TouchControls::ButtonBase>(inName);
}

TouchControls::JoyStickBase* InputManager::GetJoystick(std::string_view inName)
{
	return FindByName<TouchControls::JoyStickBase>(inName);
}

std::unique_ptr<InputDefs::ButtonHolder> InputManager::ConstructButtonHolder(Action inType,
                                                                             std::string_view inButtonName)
{
	const GameControlDescriptor* control = Controlls::GetControl(inType);
	return control == nullptr
	           ? nullptr
	           : std::make_unique<ButtonHolder>(*control, inButtonName.empty() ? nullptr : GetButton(inButtonName));
}

std::unique_ptr<InputDefs::ButtonHolder> InputManager::ConstructExitButtonHolder(std::string_view inButtonName)
{
	const GameControlDescriptor control(Action::Exit, "", "", {.Axis1 = {.Name = "Cancel", .Multiplier = 1}});
	return std::make_unique<ButtonHolder>(control, inButtonName.empty() ? nullptr : GetButton(inButtonName));
}

// --- Blocking ---

void InputManager::Block(bool inBlock, engine::Component& inOwner, Lock inLock, Lock inUnlock,
                         void (InputManager::*inReset)())
{
	if (m_Locking != nullptr)
	{
		(m_Locking.get()->*(inBlock ? inLock : inUnlock))(inOwner);
		(this->*inReset)();
	}
}

void InputManager::BlockAll(bool inBlock, engine::Component& inOwner)
{
	BlockMoving(inBlock, inOwner);
	BlockLooking(inBlock, inOwner);
	BlockJump(inBlock, inOwner);
	BlockShooting(inBlock, inOwner);
	BlockSwitchWeapon(inBlock, inOwner);
	BlockExplosives(inBlock, inOwner);
	BlockUse(inBlock, inOwner);
	BlockSideMenu(inBlock, inOwner);
	BlockAbility(inBlock, inOwner);
}

void InputManager::BlockMoving(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockMoving, &Locking::UnlockMoving, &InputManager::ResetMovement);
}

void InputManager::BlockLooking(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockLooking, &Locking::UnlockLooking, &InputManager::ResetLooking);
}

void InputManager::BlockJump(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockJump, &Locking::UnlockJump, &InputManager::ResetButtons);
}

void InputManager::BlockShooting(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockShooting, &Locking::UnlockShooting, &InputManager::ResetButtons);
}

void InputManager::BlockShootingWithoutHidingButtons(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockShootingWithoutHidingButtons, &Locking::UnlockShootingWithoutHidingButtons,
	      &InputManager::ResetButtons);
}

void InputManager::BlockExplosives(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockExplosives, &Locking::UnlockExplosives, &InputManager::ResetButtons);
}

void InputManager::BlockSwitchWeapon(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockSwitchWeapon, &Locking::UnlockSwitchWeapon, &InputManager::ResetButtons);
}

void InputManager::BlockReloadWeapon(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockReloadWeapon, &Locking::UnlockReloadWeapon, &InputManager::ResetButtons);
}

void InputManager::BlockUse(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockUsing, &Locking::UnlockUsing, &InputManager::ResetButtons);
}

void InputManager::BlockSideMenu(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockSideMenu, &Locking::UnlockSideMenu, &InputManager::ResetButtons);
}

void InputManager::BlockAbility(bool inBlock, engine::Component& inOwner)
{
	Block(inBlock, inOwner, &Locking::LockAbility, &Locking::UnlockAbility, &InputManager::ResetButtons);
}

void InputManager::EnableExitButton(bool inIsEnabled)
{
	if (m_Locking != nullptr)
	{
		m_Locking->EnableExitButton(inIsEnabled);
	}
}

void InputManager::ResetMovement()
{
	UpdateAxis(0.0f, 0.0f, m_MoveFBLR.m_AxisHorizontal);
	UpdateAxis(0.0f, 0.0f, m_MoveFBLR.m_AxisVertical);
	FireMoveFBLR_Event();
}

void InputManager::ResetLooking()
{
	UpdateAxis(0.0f, 0.0f, m_LookUDLR.m_AxisHorizontal);
	UpdateAxis(0.0f, 0.0f, m_LookUDLR.m_AxisVertical);
	FireLookULDREvent();
}

void InputManager::ResetButtons()
{
	for (ButtonHolder& button : m_Buttons)
	{
		if (button.m_ButtonType != Action::Menu)
		{
			button.m_IsVirtuallyPressed = false;
			button.SetIsButtonPressed(false);
		}
	}
}

void InputManager::RegisterForUsingEnabledEvents(engine::Callback<void(bool)> inCallback)
{
	if (m_Locking != nullptr)
	{
		m_Locking->m_UsingEnabled.OnValueChanged.Add(std::move(inCallback));
	}
}

void InputManager::UnregisterForUsingEnabledEvents(const engine::Callback<void(bool)>& inCallback)
{
	if (m_Locking != nullptr)
	{
		m_Locking->m_UsingEnabled.OnValueChanged.Remove(inCallback);
	}
}

void InputManager::RegisterForShootingEnabledEvents(engine::Callback<void(bool)> inCallback)
{
	if (m_Locking != nullptr)
	{
		m_Locking->m_ShootingEnabled.OnValueChanged.Add(std::move(inCallback));
	}
}

void InputManager::UnregisterForShootingEnabledEvents(const engine::Callback<void(bool)>& inCallback)
{
	if (m_Locking != nullptr)
	{
		m_Locking->m_ShootingEnabled.OnValueChanged.Remove(inCallback);
	}
}

} // namespace InputSystem
