#pragma once

// The active abilities. Their names are used in data, saved states, text keys and the backend's catalogue, and their
// numbers in network messages: neither may change.
enum class AbilityType : int
{
	Unknown = 0,
	Heal = 1,
	Bulldozer = 2,
	SentryGun = 3,
	TripMine = 4,
	HealSelf = 5,
	Gravebreaker = 6,
	AmmoDrop = 7,
	Jammer = 8,
	CrouchControl = 9,
	Sprint = 10,
	ExplosiveWeapons = 11,
	Shurikens = 12
};

enum class AbilityClass : int
{
	Special = 0,
	Class = 1, // belongs to one character
	General = 2,
	Weapon = 3,
	Unknown = 4
};

// A permanent bonus that a character has over others.
enum class PassiveAbilityType : int
{
	ReviveTime = 0,
	ReloadSpeed = 1,
	StartDrill = 2,
	RunSpeed = 3,
	HeadshotDamage = 4,
	Armour = 5,
	JamDrill = 6,
	None = 7
};
