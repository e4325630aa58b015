/*
 * Keeps, for each category of input, a public flag to read, a private list of owners and a
 * function that writes to the category's buttons. The Lock and Unlock methods pass their Category
 * to one shared pair of private functions, which update all three together. The Enable methods
 * write to the buttons alone and leave flags and owners as they were. The buttons belong to the
 * caller and are shared by reference, so the list must outlive this object.
 */
#pragma once

#include "game/core/messages/SmartValue.h"
#include "game/input/actions/ButtonHolder.h"

#include <deque>
#include <vector>

namespace InputSystem
{

// Locks categories of input on behalf of owners. A category is enabled again when its last owner has unlocked it;
// destroyed owners are removed by the next unlock.
//
// Code that acts on input must check the flags: categories share on-screen controls, and for those only the latest call
// counts.
class InputLocking
{
public:
	using Flag = SmartData::Observed::SmartValueStruct<bool>;
	using Owners = std::vector<engine::Ref<engine::Component>>;
	using Buttons = std::deque<InputDefs::ButtonHolder>;

	// All start as true, matching the empty owner lists. They are written by the locks and not by
	// the Enable methods, so they tell whether a category is locked whatever was last done to its
	// buttons.
	Flag m_MovingEnabled{true};
	Flag m_LookingEnabled{true};
	Flag m_UsingEnabled{true};
	Flag m_ShootingEnabled{true};
	Flag m_ExplosivesEnabled{true};
	Flag m_SwitchWeaponEnabled{true};
	Flag m_ReloadWeaponEnabled{true};
	Flag m_AbilityEnabled{true};
	Flag m_MenuEnabled{true};
	Flag m_SideMenuEnabled{true};
	Flag m_JumpEnabled{true};

	// Shares the manager's buttons, but keeps the joysticks given here.
	InputLocking(Buttons& inButtons, TouchControls::JoyStickBase* inJoystickLeft,
	             TouchControls::JoyStickBase* inJoystickRight);
	// Each Category refers to a flag of its own object. A member-wise copy would still refer to
	// the flags of the source and change those.
	InputLocking(const InputLocking&) = delete;
	InputLocking& operator=(const InputLocking&) = delete;

	// Unlike the other categories, this one also switches the object that holds the left joystick,
	// so it is not defined inline.
	void LockMoving(engine::Component& inOwner);
	void UnlockMoving(engine::Component& inOwner);
	void LockLooking(engine::Component& inOwner) { Lock(inOwner, m_Looking); }
	void UnlockLooking(engine::Component& inOwner) { Unlock(inOwner, m_Looking); }
	void LockUsing(engine::Component& inOwner) { Lock(inOwner, m_Using); }
	void UnlockUsing(engine::Component& inOwner) { Unlock(inOwner, m_Using); }
	void LockShooting(engine::Component& inOwner) { Lock(inOwner, m_Shooting); }
	void UnlockShooting(engine::Component& inOwner) { Unlock(inOwner, m_Shooting); }
	// Disables the weapon actions but leaves their touch controls visible. It shares owners and
	// flag with LockShooting, so unlock with the matching method: this variant's unlock does not
	// show controls that LockShooting has hidden.
	void LockShootingWithoutHidingButtons(engine::Component& inOwner)
	{
		Lock(inOwner, m_Shooting, &InputLocking::EnableWeaponsButtonWithoutHidingButtons);
	}
	void UnlockShootingWithoutHidingButtons(engine::Component& inOwner)
	{
		Unlock(inOwner, m_Shooting, &InputLocking::EnableWeaponsButtonWithoutHidingButtons);
	}
	void LockExplosives(engine::Component& inOwner) { Lock(inOwner, m_Explosives); }
	void UnlockExplosives(engine::Component& inOwner) { Unlock(inOwner, m_Explosives); }
	void LockSwitchWeapon(engine::Component& inOwner) { Lock(inOwner, m_SwitchWeapon); }
	void UnlockSwitchWeapon(engine::Component& inOwner) { Unlock(inOwner, m_SwitchWeapon); }
	void LockReloadWeapon(engine::Component& inOwner) { Lock(inOwner, m_ReloadWeapon); }
	void UnlockReloadWeapon(engine::Component& inOwner) { Unlock(inOwner, m_ReloadWeapon); }
	void LockAbility(engine::Component& inOwner) { Lock(inOwner, m_Ability); }
	void UnlockAbility(engine::Component& inOwner) { Unlock(inOwner, m_Ability); }
	void LockSideMenu(engine::Component& inOwner) { Lock(inOwner, m_SideMenu); }
	void UnlockSideMenu(engine::Component& inOwner) { Unlock(inOwner, m_SideMenu); }
	void LockJump(engine::Component& inOwner) { Lock(inOwner, m_Jump); }
	void UnlockJump(engine::Component& inOwner) { Unlock(inOwner, m_Jump); }

	// Enable or disable the actions and on-screen controls of a category, without its lock.
	void EnableMovementButtons(bool inIsEnabled);
	// Includes Crouch besides the right joystick and the two turns.
	void EnableLookingButtons(bool inIsEnabled);
	void EnableInteractionButtons(bool inIsEnabled);
	void EnableWeaponsButton(bool inIsEnabled);
	void EnableWeaponsButtonWithoutHidingButtons(bool inIsEnabled);
	void EnableExplosiveButton(bool inIsEnabled) { EnableButton(Settings::ActionControlType::Explosion, inIsEnabled); }
	void EnableSwitchWeaponButton(bool inIsEnabled);
	void EnableReloadWeaponButton(bool inIsEnabled) { EnableButton(Settings::ActionControlType::Reload, inIsEnabled); }
	void EnableAbilityButton(bool inIsEnabled);
	void EnableMenuButton(bool inIsEnabled) { EnableButton(Settings::ActionControlType::Menu, inIsEnabled); }
	void EnableSideMenuButton(bool inIsEnabled) { EnableButton(Settings::ActionControlType::SideMenu, inIsEnabled); }
	// EnableMovementButtons writes to Jump as well. If jumping is locked and moving is then
	// unlocked, the Jump button is enabled while m_JumpEnabled stays false, so the flag is what
	// decides.
	void EnableJumpButton(bool inIsEnabled) { EnableButton(Settings::ActionControlType::Jump, inIsEnabled); }
	void EnableExitButton(bool inIsEnabled) { EnableButton(Settings::ActionControlType::Exit, inIsEnabled); }

	// Sets whether the action is read and whether its touch control is shown. Does nothing for an
	// action that is not in the list.
	void EnableButton(Settings::ActionControlType inType, bool inIsEnabled);
	// Sets only whether the action is read; its touch control keeps its present state.
	void EnableButtonWithoutHidingButtons(Settings::ActionControlType inType, bool inIsEnabled);

	// Static and independent of the categories, so other code can apply the same rules to an owner
	// list and flag of its own. Locking twice with the same owner counts once.
	static void HandleLock(engine::Component& inOwner, Owners& outOwners, Flag& outFlag);
	// Unlocking with an owner that holds no lock is allowed: it removes destroyed owners and sets
	// the flag again from those that are left.
	static void HandleUnlock(engine::Component& inOwner, Owners& outOwners, Flag& outFlag);

	// --- Not called yet ---
	void LockMenu(engine::Component& inOwner) { Lock(inOwner, m_Menu); }
	void UnlockMenu(engine::Component& inOwner) { Unlock(inOwner, m_Menu); }
	// Whether the action has an on-screen button that is enabled.
	bool IsButtonEnabled(Settings::ActionControlType inType) const;

private:
	using Write = void (InputLocking::*)(bool);
	// Ties together what one lock has to change, so that a new category needs just a flag, a write
	// function and a pair of methods.
	struct Category
	{
		Flag& IsEnabled;
		// Default way to write to the buttons; the variants that do not hide them pass another
		// function instead.
		Write WriteButtons;
		// References that do not keep the owners alive. The category is enabled when this is
		// empty.
		Owners LockedBy{};
	};

	// Uses the category's default function; the overload below takes it as an argument.
	void Lock(engine::Component& inOwner, Category& outCategory)
	{
		Lock(inOwner, outCategory, outCategory.WriteButtons);
	}
	void Unlock(engine::Component& inOwner, Category& outCategory)
	{
		Unlock(inOwner, outCategory, outCategory.WriteButtons);
	}
	void Lock(engine::Component& inOwner, Category& outCategory, Write inWrite);
	void Unlock(engine::Component& inOwner, Category& outCategory, Write inWrite);
	void ShowLeftJoystick(bool inIsShown);
	// Searches the list at each call, so buttons added after construction are found too.
	InputDefs::ButtonHolder* FindButton(Settings::ActionControlType inType) const;

	// Each entry must pair a flag with the function for the same actions. The order of the
	// initialisers follows the members of Category, and the owner list starts empty.
	Category m_Moving{m_MovingEnabled, &InputLocking::EnableMovementButtons};
	Category m_Looking{m_LookingEnabled, &InputLocking::EnableLookingButtons};
	Category m_Using{m_UsingEnabled, &InputLocking::EnableInteractionButtons};
	Category m_Shooting{m_ShootingEnabled, &InputLocking::EnableWeaponsButton};
	Category m_Explosives{m_ExplosivesEnabled, &InputLocking::EnableExplosiveButton};
	Category m_SwitchWeapon{m_SwitchWeaponEnabled, &InputLocking::EnableSwitchWeaponButton};
	Category m_ReloadWeapon{m_ReloadWeaponEnabled, &InputLocking::EnableReloadWeaponButton};
	Category m_Ability{m_AbilityEnabled, &InputLocking::EnableAbilityButton};
	Category m_Menu{m_MenuEnabled, &InputLocking::EnableMenuButton};
	Category m_SideMenu{m_SideMenuEnabled, &InputLocking::EnableSideMenuButton};
	Category m_Jump{m_JumpEnabled, &InputLocking::EnableJumpButton};

	// A reference, so changes made here to m_IsEnabled and m_IsShown are seen by the owner of the
	// list.
	Buttons& m_Buttons;
	// Either joystick may be null, and is checked before each use.
	engine::Ref<TouchControls::JoyStickBase> m_JoystickLeft;
	engine::Ref<TouchControls::JoyStickBase> m_JoystickRight;
};

} // namespace InputSystem
