#pragma once

#include <string>
#include <vector>

// The armour vests of both sides.
namespace ArmorDefs
{

// Names are catalogue item ids and parts of asset names, numbers travel between peers: neither may change.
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

// An armour's models are named by one of these and the id's name.
inline constexpr const char* T3PV_ARMOR_PREFIX = "3PV_Armor_";
inline constexpr const char* MENU_ARMOR_PREFIX = "Menu_";

// What players can choose.
const std::vector<ArmorID>& ArmorList();
const std::vector<ArmorID>& ArmorListHeisters();
const std::vector<ArmorID>& ArmorListCops();

// Both sides own the same cards, which name the heisters' vest. This is the one that the police wear for it.
ArmorID PoliceVestOf(ArmorID inArmor);
// The vest that the card of this one names.
ArmorID CardOf(ArmorID inArmor);

// In the language of the first use. The id's own name when it has no text key.
std::string GetName(ArmorID inArmor);

} // namespace ArmorDefs
