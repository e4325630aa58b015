/*
 * Lists the masks, all together and for each side. Unlike the armour lists, the three are written
 * out separately, so a new mask must be added both to the full list and to that of its side. At
 * present the full list equals the heisters' four followed by the cops' seven, in the same order.
 */
#include "game/defs/MaskDefs.h"

const std::vector<MaskDefs::MaskID>& MaskDefs::MaskList()
{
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
