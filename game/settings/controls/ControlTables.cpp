#include "game/settings/controls/Controlls.h"

#include <deque>

// All controls, with the bindings that apply unless a profile replaces them. Other code depends on the order of both
// lists.

namespace Settings
{

namespace
{

using Type = ActionControlType;
using engine::GamepadKey;
using engine::KeyCode;

constexpr const char* MOVEMENT = "Buttons_Movement";
constexpr const char* ACTIONS = "Buttons_Actions";
constexpr const char* MISC = "Buttons_Misc";

constexpr bool HIDDEN = true;

std::deque<TouchControlDescriptor> MakeTouchControls()
{
	std::deque<TouchControlDescriptor> controls;
	controls.emplace_back(Type::MoveJoystick, "Input_MoveJoystick", "JoystickBackground", HIDDEN);
	controls.emplace_back(Type::Fire, "Input_Fire", "Shoot");
	controls.emplace_back(Type::Fire2, "Input_Fire", "Shoot");
	controls.emplace_back(Type::Reload, "Input_Reload", "Reload");
	controls.emplace_back(Type::SwitchWeaponNext, "Input_SwitchWeaponNext", "SwitchWeapon");
	controls.emplace_back(Type::SwitchWeaponPrev, "Input_SwitchWeaponPrev", "SwitchWeapon", HIDDEN);
	controls.emplace_back(Type::SpecialAbility, "Input_SpecialAbility", "AbilityFull");
	controls.emplace_back(Type::UseInteraction, "Input_UseInteraction", "interaction", HIDDEN);
	controls.emplace_back(Type::Turn180Left, "Input_Turn180Left", "turnLeft", HIDDEN);
	controls.emplace_back(Type::Turn180Right, "Input_Turn180Right", "turnRight", HIDDEN);
	controls.emplace_back(Type::Menu, "Input_Menu", "leftHUD/pause", HIDDEN);
	controls.emplace_back(Type::Exit, "Input_Exit", "exit", HIDDEN);
	controls.emplace_back(Type::Panic, "Input_Panic", "melee", HIDDEN);
	controls.emplace_back(Type::Flashlight, "Input_Flashlight", "flashlight", HIDDEN);
	controls.emplace_back(Type::Sprint, "Input_Sprint", "sprint", HIDDEN);
	controls.emplace_back(Type::ObjectiveHelper, "Input_ObjectiveHelper", "leftHUD/help", HIDDEN);
	controls.emplace_back(Type::Explosion, "Input_Explosion", "FragGrenade");
	controls.emplace_back(Type::Jump, "Input_Jump", "Jump");
	return controls;
}

ControlBindings Stick(const char* inAxis, int inMultiplier, KeyCode inKeyCode2 = KeyCode::None)
{
	return {.KeyCode2 = inKeyCode2, .Axis1 = {.Name = inAxis, .Multiplier = inMultiplier}};
}

ControlBindings Wheel(int inMultiplier, KeyCode inKeyCode1 = KeyCode::None)
{
	return {.KeyCode1 = inKeyCode1, .Axis2 = {.Name = "Mouse ScrollWheel", .Multiplier = inMultiplier}};
}

std::deque<GameControlDescriptor> MakeGameControls()
{
	std::deque<GameControlDescriptor> controls;
	const auto add = [&controls](Type inType, const char* inName, const char* inGroup, ControlBindings inBindings = {},
	                             bool inIsHidden = false) {
		controls.emplace_back(inType, inName, inGroup, std::move(inBindings), inIsHidden);
	};

	add(Type::MoveForward, "Input_MoveForward", MOVEMENT, Stick("Joy1 Axis 2", -1, KeyCode::W));
	add(Type::MoveBackward, "Input_MoveBackward", MOVEMENT, Stick("Joy1 Axis 2", 1, KeyCode::S));
	add(Type::MoveLeft, "Input_MoveLeft", MOVEMENT, Stick("Joy1 Axis 1", 1, KeyCode::A));
	add(Type::MoveRight, "Input_MoveRight", MOVEMENT, Stick("Joy1 Axis 1", -1, KeyCode::D));
	add(Type::AimUp, "Input_AimUp", MOVEMENT, Stick("Joy1 Axis 5", -1));
	add(Type::AimDown, "Input_AimDown", MOVEMENT, Stick("Joy1 Axis 5", 1));
	add(Type::AimLeft, "Input_AimLeft", MOVEMENT, Stick("Joy1 Axis 4", 1));
	add(Type::AimRight, "Input_AimRight", MOVEMENT, Stick("Joy1 Axis 4", -1));
	add(Type::Fire, "Input_Fire", ACTIONS, Stick("Joy1 Axis 10", 1, KeyCode::MouseLeft));
	add(Type::Fire2, "Input_Fire", ACTIONS, Stick("Joy1 Axis 10", 1, KeyCode::MouseLeft));
	add(Type::Aim, "Input_Aim", ACTIONS, {KeyCode::None, KeyCode::MouseRight});
	add(Type::Reload, "Input_Reload", ACTIONS, Stick("Joy1 Axis 9", 1, KeyCode::R));
	add(Type::SwitchWeaponPrev, "Input_SwitchWeaponPrev", ACTIONS, Wheel(-1));
	add(Type::SwitchWeaponNext, "Input_SwitchWeaponNext", ACTIONS, Wheel(1, GamepadKey(1, 0)));
	add(Type::SpecialAbility, "Input_SpecialAbility", ACTIONS, {GamepadKey(1, 3), KeyCode::T});
	add(Type::UseInteraction, "Input_UseInteraction", ACTIONS);
	add(Type::Turn180Left, "Input_Turn180Left", MOVEMENT, {GamepadKey(1, 4), KeyCode::Q}, HIDDEN);
	add(Type::Turn180Right, "Input_Turn180Right", MOVEMENT, {GamepadKey(1, 5), KeyCode::E}, HIDDEN);
	add(Type::Menu, "Input_Menu", MISC);
	add(Type::Exit, "Input_Exit", MISC, {}, HIDDEN);
	add(Type::Panic, "Input_Panic", ACTIONS, {}, HIDDEN);
	add(Type::ObjectiveHelper, "Input_ObjectiveHelper", MISC);
	add(Type::Explosion, "Input_Explosion", ACTIONS, {GamepadKey(1, 1), KeyCode::G});
	add(Type::Flashlight, "Input_Flashlight", ACTIONS);
	add(Type::WeaponParalyzer, "Input_WeaponParalyzer", ACTIONS, {}, HIDDEN);
	add(Type::WeaponSecondary, "Input_WeaponSecondary", ACTIONS, {}, HIDDEN);
	add(Type::WeaponPrimary, "Input_WeaponPrimary", ACTIONS, {}, HIDDEN);
	add(Type::WeaponExplosives, "Input_WeaponExplosives", ACTIONS, {}, HIDDEN);
	add(Type::MoveJoystick, "Input_MoveJoystick", MOVEMENT, {}, HIDDEN);
	add(Type::AimJoystick, "Input_AimJoystick", MOVEMENT, {}, HIDDEN);
	add(Type::SpecialAbility2, "Input_SpecialAbility2", ACTIONS);
	add(Type::Sprint, "Input_Sprint", MOVEMENT, {KeyCode::None, KeyCode::LeftShift});
	add(Type::SideMenu, "Input_SideMenu", ACTIONS);
	add(Type::Jump, "Input_Jump", MOVEMENT, {GamepadKey(1, 2), KeyCode::Space});
	return controls;
}

} // namespace

std::deque<TouchControlDescriptor> Controlls::TouchControls = MakeTouchControls();
std::deque<GameControlDescriptor> Controlls::GameControls = MakeGameControls();

} // namespace Settings
