/*
 * Lists the armour for both sides. The full list is the single source: the other two are copied
 * from it by position when first asked for, so its order carries meaning.
 */
#include "game/defs/ArmorDefs.h"

const std::vector<ArmorDefs::ArmorID>& ArmorDefs::ArmorList()
{
	// The first five entries belong to the heisters and the rest to the cops.
	static const std::vector<ArmorID> list = {ArmorID::NoArmour,
	                                          ArmorID::FlakJacket,
	                                          ArmorID::ImprovedCombinedTacticalVest,
	                                          ArmorID::LightweightBallisticVest,
	                                          ArmorID::CombinedTacticalVest,
	                                          ArmorID::NoArmourCop,
	                                          ArmorID::FlakJacketCop,
	                                          ArmorID::ImprovedCombinedTacticalVestCop,
	                                          ArmorID::LightweightBallisticVestCop,
	                                          ArmorID::CombinedTacticalVestCop};
	return list;
}

const std::vector<ArmorDefs::ArmorID>& ArmorDefs::ArmorListHeisters()
{
	// The 5 here and in ArmorListCops is the same border. After adding a heister's armour, raise
	// both, or the last heister entry moves to the cops.
	static const std::vector<ArmorID> list(ArmorList().begin(), ArmorList().begin() + 5);
	return list;
}

const std::vector<ArmorDefs::ArmorID>& ArmorDefs::ArmorListCops()
{
	static const std::vector<ArmorID> list(ArmorList().begin() + 5, ArmorList().end());
	return list;
}
