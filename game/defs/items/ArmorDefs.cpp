#include "game/defs/items/ArmorDefs.h"

#include "engine/core/EnumNames.h"
#include "game/core/text/TextBase.h"

#include <map>

const std::vector<ArmorDefs::ArmorID>& ArmorDefs::ArmorList()
{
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

std::string ArmorDefs::GetName(ArmorID inArmor)
{
	static const std::map<ArmorID, std::string> names = [] {
		std::map<ArmorID, std::string> texts;
		engine::ForEachEnumerator<ArmorID>([&](ArmorID inMember, std::string_view inName) {
			// Whoever wears no armour wears a suit.
			const std::string key = inMember == ArmorID::NoArmour      ? "Suit"
			                        : inMember == ArmorID::NoArmourCop ? "SuitCop"
			                                                           : std::string(inName);
			if (inMember != ArmorID::Error)
			{
				texts[inMember] = TextLocalization::TextBase::GetRaw("Item_Name_" + key).value_or("");
			}
		});
		return texts;
	}();
	const auto found = names.find(inArmor);
	return found != names.end() ? found->second : std::string(engine::EnumName(inArmor));
}
