/*
 * Supplies the lists of selectable masks and their display names. The lists and the name table are
 * function-local statics, built on first use and kept until the program ends, so callers can hold
 * the returned references.
 */
#include "game/defs/characters/MaskDefs.h"

#include "engine/core/EnumNames.h"
#include "game/core/text/TextBase.h"

#include <map>

const std::vector<MaskDefs::MaskID>& MaskDefs::MaskList()
{
	// The heisters' list followed by the cops' list, in the same order. A new mask must be added
	// here as well as to its side's list.
	static const std::vector<MaskID> list = {MaskID::Marlow,
	                                         MaskID::Rigby,
	                                         MaskID::Penrose,
	                                         MaskID::Kessel,
	                                         MaskID::SwatGraveBreaker,
	                                         MaskID::SwatCrime,
	                                         MaskID::SwatCalaveritas,
	                                         MaskID::SwatOrder,
	                                         MaskID::SwatVantorSecurity,
	                                         MaskID::SwatVantorAET,
	                                         MaskID::SwatNightBeast};
	return list;
}

const std::vector<MaskDefs::MaskID>& MaskDefs::MaskListHeisters()
{
	static const std::vector<MaskID> list = {MaskID::Marlow, MaskID::Rigby, MaskID::Penrose, MaskID::Kessel};
	return list;
}

const std::vector<MaskDefs::MaskID>& MaskDefs::MaskListCops()
{
	static const std::vector<MaskID> list = {
	    MaskID::SwatGraveBreaker,   MaskID::SwatCrime,     MaskID::SwatCalaveritas, MaskID::SwatOrder,
	    MaskID::SwatVantorSecurity, MaskID::SwatVantorAET, MaskID::SwatNightBeast};
	return list;
}

std::string MaskDefs::GetName(MaskID inMask)
{
	// The texts are looked up once, so they must be loaded before the first call.
	static const std::map<MaskID, std::string> names = [] {
		constexpr std::pair<MaskID, const char*> KEYS[] = {
		    {MaskID::Marlow, "Item_Name_Mask1"},
		    {MaskID::Rigby, "Item_Name_Mask2"},
		    {MaskID::Penrose, "Item_Name_Mask3"},
		    {MaskID::Kessel, "Item_Name_Mask4"},
		    {MaskID::SwatGraveBreaker, "Item_Name_Helmet1"},
		    {MaskID::SwatCrime, "Item_Name_Helmet2"},
		    {MaskID::SwatCalaveritas, "Item_Name_Helmet3"},
		    {MaskID::SwatOrder, "Item_Name_Helmet4"},
		    {MaskID::SwatSamurai, "Item_Name_Helmet5"},
		};
		std::map<MaskID, std::string> texts;
		for (const auto& [mask, key] : KEYS)
		{
			// A key without text stores an empty string. The lookup below still finds that entry
			// and returns it, not the ID's name.
			texts[mask] = TextLocalization::TextBase::GetRaw(key).value_or("");
		}
		return texts;
	}();
	const auto found = names.find(inMask);
	// `SwatNightBeast`, for example, has no key above and yields "SwatNightBeast".
	return found != names.end() ? found->second : std::string(engine::EnumName(inMask));
}
