#pragma once

#include <optional>
#include <string>
#include <vector>

class JsonMembers;

struct LoadoutItem
{
	std::string Name;        // in the catalogue
	int Lvl = 0;             // of the player's own one
	std::string CatalogItem; // the name of its id in the game

	void Members(JsonMembers& ioMembers);
};

// A build that a player has stored, item by item. One that he does not own yet has only its character.
struct LoadoutData
{
	std::optional<LoadoutItem> Character;
	std::optional<LoadoutItem> Char; // the same, where that is missing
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

// One for each side.
struct LoadoutsData
{
	LoadoutData Heister;
	LoadoutData Cop;

	void Members(JsonMembers& ioMembers);
};
