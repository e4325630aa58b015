#pragma once

#include <cstdint>

namespace Settings
{

// Input actions of a match. The settings file contains the names, so they must not change.
enum class ActionControlType : std::int32_t
{
	MoveForward = 0,
	MoveBackward = 1,
	MoveLeft = 2,
	MoveRight = 3,
	AimUp = 4,
	AimDown = 5,
	AimLeft = 6,
	AimRight = 7,
	Fire = 8,
	Aim = 9,
	Reload = 10,
	SwitchWeaponPrev = 11,
	SwitchWeaponNext = 12,
	SpecialAbility = 13,
	UseInteraction = 14,
	Turn180Left = 15,
	Turn180Right = 16,
	Menu = 17,
	Exit = 18,
	Panic = 19,
	ObjectiveHelper = 20,
	Explosion = 21,
	Flashlight = 22,
	Crouch = 23,
	WeaponParalyzer = 24,
	WeaponSecondary = 25,
	WeaponPrimary = 26,
	WeaponExplosives = 27,
	MoveJoystick = 28,
	AimJoystick = 29,
	SpecialAbility2 = 30,
	Sprint = 31,
	SideMenu = 32,
	Jump = 33,
	MenuControlLeft = 34,
	MenuControlRight = 35,
	MenuControlUp = 36,
	MenuControlDown = 37,
	ChatButton = 38,
	MultiplayerCharacterSelection = 39,
	Fire2 = 40
};

} // namespace Settings
