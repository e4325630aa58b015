#pragma once

// What the backend's cards stand for. The numbers stand in its catalogue: none may change.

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

// Which side may use it.
enum class Group : int
{
	Both = 0,
	Cop = 1,
	Heister = 2
};

// The kind of weapon, where characters have a favourite.
enum class SubCategory : int
{
	SniperRifle = 0,
	Shotgun = 1,
	Rifle = 2,
	None = 3
};
