/*
 * Turns locks into switched-off actions and on-screen controls. Lock and Unlock first update the
 * owner list and flag of a category, then call a function that writes the result to its buttons.
 * Those functions end in EnableButton or its variant that leaves the touch control visible, and
 * both find the action in the shared button list.
 */
#include "game/input/actions/InputLocking.h"

#include <algorithm>

namespace InputSystem
{

using Action = Settings::ActionControlType;

namespace
{

// Shared by both weapon functions, so that hiding and non-hiding locks cover the same actions.
constexpr Action WEAPON_BUTTONS[] = {
    Action::Fire,
    Action::Fire2,
    Action::Reload,
    Action::Aim,
    Action::SwitchWeaponPrev,
    Action::SwitchWeaponNext,
    Action::WeaponExplosives,
    Action::WeaponParalyzer,
    Action::WeaponPrimary,
    Action::WeaponSecondary,
    Action::Panic,
};

} // namespace

InputLocking::InputLocking(Buttons& inButtons, TouchControls::JoyStickBase* inJoystickLeft,
                           TouchControls::JoyStickBase* inJoystickRight)
    : m_Buttons(inButtons), m_JoystickLeft(inJoystickLeft), m_JoystickRight(inJoystickRight)
{
}

void InputLocking::HandleLock(engine::Component& inOwner, Owners& outOwners, Flag& outFlag)
{
	// An owner is listed once however often it locks, so a single unlock releases it.
	if (std::find(outOwners.begin(), outOwners.end(), &inOwner) == outOwners.end())
	{
		outOwners.emplace_back(inOwner);
		outFlag.SetValue(false);
	}
}

void InputLocking::HandleUnlock(engine::Component& inOwner, Owners& outOwners, Flag& outFlag)
{
	// Also drops references to destroyed owners, which could never unlock and would keep the
	// category locked.
	std::erase_if(outOwners, [&inOwner](const auto& inOther) { return !inOther || inOther == &inOwner; });
	// With owners A and B, unlocking B leaves A in the list and the flag false; unlocking A then
	// empties it and sets the flag to true.
	outFlag.SetValue(outOwners.empty());
}

void InputLocking::Lock(engine::Component& inOwner, Category& outCategory, Write inWrite)
{
	HandleLock(inOwner, outCategory.LockedBy, outCategory.IsEnabled);
	(this->*inWrite)(false);
}

void InputLocking::Unlock(engine::Component& inOwner, Category& outCategory, Write inWrite)
{
	// Comes first because the buttons are written from the resulting flag: while another owner
	// remains, they are disabled again.
	HandleUnlock(inOwner, outCategory.LockedBy, outCategory.IsEnabled);
	(this->*inWrite)(outCategory.IsEnabled.Value());
}

void InputLocking::LockMoving(engine::Component& inOwner)
{
	Lock(inOwner, m_Moving);
	ShowLeftJoystick(false);
}

void InputLocking::UnlockMoving(engine::Component& inOwner)
{
	Unlock(inOwner, m_Moving);
	ShowLeftJoystick(true);
}

void InputLocking::ShowLeftJoystick(bool inIsShown)
{
	if (m_JoystickLeft)
	{
		m_JoystickLeft->Holder().SetActive(inIsShown);
	}
}

void InputLocking::EnableMovementButtons(bool inIsEnabled)
{
	// The joystick may be absent; the actions below are written regardless.
	if (m_JoystickLeft)
	{
		m_JoystickLeft->SetEnabled(inIsEnabled);
	}
	EnableButton(Action::Sprint, inIsEnabled);
	EnableButton(Action::Jump, inIsEnabled);
}

void InputLocking::EnableLookingButtons(bool inIsEnabled)
{
	if (m_JoystickRight)
	{
		m_JoystickRight->SetEnabled(inIsEnabled);
	}
	EnableButton(Action::Turn180Left, inIsEnabled);
	EnableButton(Action::Turn180Right, inIsEnabled);
	EnableButton(Action::Crouch, inIsEnabled);
}

void InputLocking::EnableInteractionButtons(bool inIsEnabled)
{
	EnableButton(Action::UseInteraction, inIsEnabled);
	EnableButton(Action::ObjectiveHelper, inIsEnabled);
	EnableButton(Action::Flashlight, inIsEnabled);
}

void InputLocking::EnableWeaponsButton(bool inIsEnabled)
{
	for (const Action type : WEAPON_BUTTONS)
	{
		EnableButton(type, inIsEnabled);
	}
}

void InputLocking::EnableWeaponsButtonWithoutHidingButtons(bool inIsEnabled)
{
	for (const Action type : WEAPON_BUTTONS)
	{
		EnableButtonWithoutHidingButtons(type, inIsEnabled);
	}
}

void InputLocking::EnableSwitchWeaponButton(bool inIsEnabled)
{
	EnableButton(Action::SwitchWeaponNext, inIsEnabled);
	EnableButton(Action::SwitchWeaponPrev, inIsEnabled);
}

void InputLocking::EnableAbilityButton(bool inIsEnabled)
{
	EnableButton(Action::SpecialAbility, inIsEnabled);
	EnableButton(Action::SpecialAbility2, inIsEnabled);
}

InputDefs::ButtonHolder* InputLocking::FindButton(Action inType) const
{
	const auto found = std::find_if(m_Buttons.begin(), m_Buttons.end(),
	                                [inType](const auto& inButton) { return inButton.m_ButtonType == inType; });
	// Null if the list has no such action. Callers then do nothing, so a category may name actions
	// that are not in the list.
	return found != m_Buttons.end() ? &*found : nullptr;
}

void InputLocking::EnableButton(Action inType, bool inIsEnabled)
{
	EnableButtonWithoutHidingButtons(inType, inIsEnabled);
	InputDefs::ButtonHolder* button = FindButton(inType);
	if (button == nullptr)
	{
		return;
	}
	// Kept even without a touch control, so that one added later can follow it.
	button->m_IsShown = inIsEnabled;
	if (button->m_Button)
	{
		button->m_Button->SetEnabled(inIsEnabled);
	}
}

void InputLocking::EnableButtonWithoutHidingButtons(Action inType, bool inIsEnabled)
{
	if (InputDefs::ButtonHolder* button = FindButton(inType))
	{
		button->m_IsEnabled = inIsEnabled;
	}
}

// Reports the touch control, not m_IsEnabled: an action without one gives false even if it can be
// used.
bool InputLocking::IsButtonEnabled(Action inType) const
{
	const InputDefs::ButtonHolder* button = FindButton(inType);
	return button != nullptr && button->m_Button && button->m_Button->IsEnabled();
}

} // namespace InputSystem
