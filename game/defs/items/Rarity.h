#pragma once

// How hard an item is to get.
enum class Rarity : int
{
	Standard = 0,
	Rare = 1,
	Epic = 2,
	Legendary = 3,
	None = 4
};
