#pragma once

// Kinds of cards. The values are stored in the backend's catalogue and must not change.

enum class Category : int
{
	Primary = 0,
	Armor = 1,
	Secondary = 2,
	Character = 3,
	Ability = 4,
	Throw = 5,
	Mask = 6
};

// The side that may use an item.
enum class Group : int
{
	Both = 0,
	Cop = 1,
	Heister = 2
};

// The kind of weapon. Characters have a preferred one.
enum class SubCategory : int
{
	SniperRifle = 0,
	Shotgun = 1,
	Rifle = 2,
	None = 3
};
