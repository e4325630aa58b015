#pragma once

#include <optional>
#include <string>
#include <vector>

class JsonMembers;

struct LoadoutItem
{
	std::string Name;        // ID in the catalogue
	int Lvl = 0;             // level of the player's card
	std::string CatalogItem; // name of its item ID in the game

	void Members(JsonMembers& ioMembers);
};

// A loadout that the player has saved. For a character that the player does not own, only the character is set.
struct LoadoutData
{
	std::optional<LoadoutItem> Character;
	std::optional<LoadoutItem> Char; // used if Character is missing
	std::optional<LoadoutItem> Secondary;
	std::optional<LoadoutItem> Primary;
	std::optional<LoadoutItem> Throw;
	std::optional<LoadoutItem> Ability;
	std::optional<LoadoutItem> Armor;
	std::optional<LoadoutItem> Mask;
	int PrimarySkin = 0;
	int SecondarySkin = 0;
	int ArmorSkin = 0;
	int PoseID = 0;

	void Members(JsonMembers& ioMembers);
};
