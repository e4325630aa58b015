#include "game/player/control/InputManager_Wrapper.h"

#include "game/characters/records/PlayerGameData.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/GameSettings.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>

namespace InputSystem
{

using Settings::Controlls;
using Settings::GameControlDescriptor;
using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<InputManager_Wrapper> INPUT_MANAGER_WRAPPER_REGISTRATION("InputManager_Wrapper");

// From this deflection on, the movement stick makes the player sprint.
constexpr float SPRINT_DEFLECTION = 0.9f;
constexpr float STICK_LOOK_FACTOR = 4.0f;
constexpr float NEAR_ENEMY_FACTOR = 0.4f;
constexpr float GAMEPAD_LOOK_FACTOR = 5.0f;
constexpr float KEY_LOOK_FACTOR = 3.0f;
constexpr float GAMEPAD_VERTICAL_FACTOR = 0.75f;
constexpr float MOUSE_LOOK_FACTOR = 0.012f;

// In seconds. A sniper rifle aims a while after the press began, and fires when the press has ended.
constexpr double SNIPER_AIM_DELAY = 0.3;
constexpr double SNIPER_TIME = 0.2;

const GameControlDescriptor& Control(Action inDirection)
{
	return Controlls::GameControls[static_cast<std::size_t>(inDirection)];
}

bool IsMouse(const std::string& inAxis)
{
	return inAxis.starts_with("Mouse");
}

using AxisReader = float (*)(const std::string& inAxis);

// Returns how far the axes of this direction are pushed towards it.
float Push(Action inDirection, AxisReader inRead)
{
	const GameControlDescriptor& control = Control(inDirection);
	return std::max(inRead(control.JoyStickAxis1()) * static_cast<float>(control.JoyStickAxisMultiplier1()), 0.0f) +
	       std::max(inRead(control.JoyStickAxis2()) * static_cast<float>(control.JoyStickAxisMultiplier2()), 0.0f);
}

// The player may have bound each direction to another axis, or to an axis that points the other way.
engine::Vector2 ReadGamepad(Action inLeft, Action inRight, Action inDown, Action inUp, AxisReader inRead)
{
	const GameControlDescriptor& left = Control(inLeft);
	// On an axis with both directions, right is always positive. The multipliers of the built-in bindings say
	// otherwise.
	const bool isOneAxis = left.JoyStickAxis1() == Control(inRight).JoyStickAxis1();
	return {isOneAxis ? inRead(left.JoyStickAxis1()) + inRead(left.JoyStickAxis2())
	                  : Push(inRight, inRead) - Push(inLeft, inRead),
	        Push(inUp, inRead) - Push(inDown, inRead)};
}

// How far the mouse has moved in this frame, if it is bound to that direction.
float MouseDelta(Action inDirection)
{
	float way = 0.0f;
	for (const std::string* axis : {&Control(inDirection).JoyStickAxis1(), &Control(inDirection).JoyStickAxis2()})
	{
		way += IsMouse(*axis) ? engine::Input::RawAxis(*axis) : 0.0f;
	}
	return way * MOUSE_LOOK_FACTOR;
}

bool IsAimingNearEnemy()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	return player != nullptr && player->AimPointUpdater() != nullptr && player->AimPointUpdater()->IsAimingNearEnemy();
}

bool HasSniperRifle()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	return player != nullptr && WeaponDefs::CanWeaponAim(player->CurrentWeapon());
}

bool IsPressed(const engine::Ref<TouchControls::ButtonBase>& inButton)
{
	return inButton && inButton->IsPressed();
}

} // namespace

void InputManager_Wrapper::HandleCreated()
{
	InputManager::HandleCreated();
	RemoveMouseButtons();
}

void InputManager_Wrapper::HandleEnabled()
{
	m_SprintTimeStamp = -1.0;
}

void InputManager_Wrapper::RemoveMouseButtons()
{
	for (ButtonHolder& button : m_Buttons)
	{
		RemoveMouseButtons(button.m_KeyCode1);
		RemoveMouseButtons(button.m_KeyCode2);
	}
}

void InputManager_Wrapper::RemoveMouseButtons(engine::KeyCode& outKey)
{
	if (engine::IsMouseButton(outKey))
	{
		outKey = engine::KeyCode::None;
	}
}

void InputManager_Wrapper::ResetValues()
{
	InputManager::ResetValues();
	m_FirstFireOrAimButton = true;
}

void InputManager_Wrapper::HandleMovement()
{
	if (!m_Locking->m_MovingEnabled.Value())
	{
		return;
	}
	engine::Vector2 move = {GetVirtualAxisValue(Control(Action::MoveLeft), Control(Action::MoveRight)),
	                        GetVirtualAxisValue(Control(Action::MoveBackward), Control(Action::MoveForward))};
	if (m_JoystickLeft)
	{
		const engine::Vector2 stick = m_JoystickLeft->Position();
		HandleSprint(stick);
		move += stick;
	}
	const engine::Vector2 gamepad =
	    ReadGamepad(Action::MoveLeft, Action::MoveRight, Action::MoveBackward, Action::MoveForward,
	                [](const std::string& inAxis) { return engine::Input::Axis(inAxis); });
	move += gamepad;
	const bool isXChanged = UpdateAxis(std::clamp(move.X, -1.0f, 1.0f), gamepad.X, m_MoveFBLR.m_AxisHorizontal);
	const bool isYChanged = UpdateAxis(std::clamp(move.Y, -1.0f, 1.0f), gamepad.Y, m_MoveFBLR.m_AxisVertical);
	if (isXChanged || isYChanged)
	{
		FireMoveFBLR_Event();
	}
}

void InputManager_Wrapper::HandleSprint(engine::Vector2 inStick)
{
	if (m_SprintButtton == nullptr)
	{
		m_SprintButtton = GetButton(Action::Sprint);
	}
	if (inStick.Y < SPRINT_DEFLECTION)
	{
		m_SprintTimeStamp = -1.0;
		m_SprintButtton->m_IsVirtuallyPressed = false;
		return;
	}
	if (m_SprintTimeStamp < 0.0)
	{
		m_SprintTimeStamp = engine::Time::Now();
	}
	if (!m_SprintButtton->IsButtonPressed())
	{
		m_SprintButtton->m_IsVirtuallyPressed = true;
	}
}

void InputManager_Wrapper::HandleLooking()
{
	if (!m_Locking->m_LookingEnabled.Value())
	{
		return;
	}
	const engine::Vector2 keys = {GetVirtualAxisValue(Control(Action::AimLeft), Control(Action::AimRight)),
	                              GetVirtualAxisValue(Control(Action::AimDown), Control(Action::AimUp))};
	engine::Vector2 stick;
	if (m_JoystickRight)
	{
		stick = m_JoystickRight->DeltaPosition() * STICK_LOOK_FACTOR;
		stick *= IsAimingNearEnemy() ? NEAR_ENEMY_FACTOR : 1.0f;
	}
	// Keys and the gamepad give a turn rate; a finger or the mouse gives a distance.
	engine::Vector2 gamepad =
	    ReadGamepad(Action::AimLeft, Action::AimRight, Action::AimDown, Action::AimUp, &InputManager_Wrapper::LookRate);
	gamepad.Y *= GAMEPAD_VERTICAL_FACTOR;
	const engine::Vector2 mouse = {MouseDelta(Action::AimLeft), -MouseDelta(Action::AimUp)};
	const engine::Vector2 look =
	    stick + (keys * KEY_LOOK_FACTOR + gamepad * GAMEPAD_LOOK_FACTOR) * engine::Time::Delta();
	// Input for the aim assist, which the mouse doesn't need.
	const engine::Vector2 raw = gamepad + stick * GAMEPAD_LOOK_FACTOR;
	// The mouse has no limit, which fast turns would exceed at a low frame rate.
	const float x = std::clamp(look.X, -1.0f, 1.0f) + mouse.X;
	const float y = std::clamp(look.Y, -1.0f, 1.0f) + mouse.Y;
	const bool isXChanged = UpdateAxis(x, raw.X, m_LookUDLR.m_AxisHorizontal);
	const bool isYChanged = UpdateAxis(y, raw.Y, m_LookUDLR.m_AxisVertical);
	if (isXChanged || isYChanged)
	{
		FireLookULDREvent();
	}
}

float InputManager_Wrapper::LookRate(const std::string& inAxis)
{
	return IsMouse(inAxis) ? 0.0f : ApplyExponent(engine::Input::RawAxis(inAxis));
}

float InputManager_Wrapper::ApplyExponent(float inValue)
{
	return std::copysign(inValue * inValue, inValue);
}

bool InputManager_Wrapper::HandleJoystickSpecialAction(const ButtonHolder& inButton, bool inIsPressed)
{
	const bool isFire = inButton.m_ButtonType == Action::Fire || inButton.m_ButtonType == Action::Fire2;
	if ((!isFire && inButton.m_ButtonType != Action::Aim) || !m_JoystickRight)
	{
		return inIsPressed;
	}
	if (std::exchange(m_FirstFireOrAimButton, false))
	{
		UpdateSpecialAction(isFire, inIsPressed);
	}
	if (HasSniperRifle())
	{
		return isFire ? IsSniperShooting(engine::Time::Now()) : IsSniperAiming(engine::Time::Now());
	}
	return inIsPressed || (isFire && m_IsDoingSpecialAction);
}

void InputManager_Wrapper::UpdateSpecialAction(bool inIsFire, bool inIsPressed)
{
	m_IsDoingSpecialAction = m_JoystickRight->IsDoingSpecialAction();
	if (!Settings::GameSettings::AutoFire())
	{
		const bool isFiringByGamepad = Controlls::m_GamepadConnected.Value() && inIsFire && inIsPressed;
		m_IsDoingSpecialAction |= IsPressed(m_FireButton) || IsPressed(m_Fire2Button) || isFiringByGamepad;
	}
	m_WasDoingSpecialAction = std::exchange(m_WasLastFrameSpecialAction, m_IsDoingSpecialAction);
}

bool InputManager_Wrapper::IsSniperShooting(double inNow)
{
	if (!m_IsDoingSpecialAction && m_WasDoingSpecialAction)
	{
		m_ForceFireTimeStamp = inNow + SNIPER_TIME;
	}
	return inNow < m_ForceFireTimeStamp;
}

bool InputManager_Wrapper::IsSniperAiming(double inNow)
{
	if (m_IsDoingSpecialAction)
	{
		m_ForceAimTimeStampEnd = inNow + SNIPER_TIME;
		if (!m_WasDoingSpecialAction)
		{
			m_ForceAimTimeStampStart = inNow + SNIPER_AIM_DELAY;
		}
	}
	return inNow > m_ForceAimTimeStampStart && inNow < m_ForceAimTimeStampEnd;
}

void InputManager_Wrapper::ResetJoystickSpecialAction()
{
	m_IsDoingSpecialAction = false;
	m_WasDoingSpecialAction = false;
	m_WasLastFrameSpecialAction = false;
}

} // namespace InputSystem
