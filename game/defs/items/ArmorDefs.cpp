/*
 * Lists the vests that players can choose, converts between the vests of the two sides and looks
 * up their names. The conversions work on the enumerators' names, where a police vest is the
 * heisters' name plus a suffix. The lists of the two sides are halves of one full list, split by
 * position.
 */
#include "game/defs/items/ArmorDefs.h"

#include "engine/core/EnumNames.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"

#include <map>

namespace
{

constexpr std::string_view POLICE = "Cop"; // suffix of the police vests' names

} // namespace

const std::vector<ArmorDefs::ArmorID>& ArmorDefs::ArmorList()
{
	// The heisters' five entries must come first, because both side lists are cut at index 5.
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
	static const std::vector<ArmorID> list(ArmorList().begin(), ArmorList().begin() + 5);
	return list;
}

const std::vector<ArmorDefs::ArmorID>& ArmorDefs::ArmorListCops()
{
	static const std::vector<ArmorID> list(ArmorList().begin() + 5, ArmorList().end());
	return list;
}

ArmorDefs::ArmorID ArmorDefs::PoliceVestOf(ArmorID inArmor)
{
	// FlakJacket becomes FlakJacketCop. A police vest would become FlakJacketCopCop, which no
	// enumerator is called, so it comes back unchanged, as does Error.
	return engine::EnumFromName<ArmorID>(std::string(engine::EnumName(inArmor)).append(POLICE)).value_or(inArmor);
}

ArmorDefs::ArmorID ArmorDefs::CardOf(ArmorID inArmor)
{
	std::string_view name = engine::EnumName(inArmor);
	// Removes nothing from a heisters' vest, so FlakJacketCop and FlakJacket both give FlakJacket.
	name.remove_suffix(name.ends_with(POLICE) ? POLICE.size() : 0);
	return engine::EnumFromName<ArmorID>(name).value_or(inArmor);
}

std::string ArmorDefs::GetName(ArmorID inArmor)
{
	// Filled once for all enumerators, including vests that ArmorList doesn't offer. Error is left
	// out, so it gets its enumerator's name at the end.
	static const std::map<ArmorID, std::string> names = [] {
		std::map<ArmorID, std::string> texts;
		engine::ForEachEnumerator<ArmorID>([&](ArmorID inMember, std::string_view inName) {
			// Characters without armour wear a suit.
			const std::string key = inMember == ArmorID::NoArmour      ? "Suit"
			                        : inMember == ArmorID::NoArmourCop ? "SuitCop"
			                                                           : std::string(inName);
			if (inMember != ArmorID::Error)
			{
				texts[inMember] = TextLocalization::TextBase::GetRaw(GlobalStrings::ItemName + key).value_or("");
			}
		});
		return texts;
	}();
	const auto found = names.find(inArmor);
	return found != names.end() ? found->second : std::string(engine::EnumName(inArmor));
}
