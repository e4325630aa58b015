#pragma once

#include <string>
#include <vector>

// The armour vests of both sides.
namespace ArmorDefs
{

// The names are catalogue item IDs and parts of asset names, and the numbers are sent over the network: neither may
// change.
enum class ArmorID : int
{
	Error = 0,
	NoArmour = 1,
	BallisticVest = 2,
	HeavyBallisticVest = 3,
	FlakJacket = 4,
	ImprovedCombinedTacticalVest = 5,
	LightweightBallisticVest = 6,
	CombinedTacticalVest = 7,
	BallisticVestCop = 8,
	HeavyBallisticVestCop = 9,
	FlakJacketCop = 10,
	ImprovedCombinedTacticalVestCop = 11,
	LightweightBallisticVestCop = 12,
	CombinedTacticalVestCop = 13,
	NoArmourCop = 14
};

// Prefixes of an armour's model names. The name of its ID follows.
inline constexpr const char* T3PV_ARMOR_PREFIX = "3PV_Armor_";
inline constexpr const char* MENU_ARMOR_PREFIX = "Menu_";

// What players can choose.
const std::vector<ArmorID>& ArmorList();
const std::vector<ArmorID>& ArmorListHeisters();
const std::vector<ArmorID>& ArmorListCops();

// Both sides own the same item cards, which are named after the heisters' vests. Returns the vest that the police wear
// instead.
ArmorID PoliceVestOf(ArmorID inArmor);
// Returns the heisters' vest that this vest's card is named after.
ArmorID CardOf(ArmorID inArmor);

// Returns the name in the language of the first call, or the name of the ID if it has no text key.
std::string GetName(ArmorID inArmor);

} // namespace ArmorDefs
