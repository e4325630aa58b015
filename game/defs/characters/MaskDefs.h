#pragma once

#include "engine/core/EnumNames.h"

#include <string>
#include <vector>

// The masks of the crew and the helmets of the police.
namespace MaskDefs
{

// Names are catalogue item ids and parts of asset names, numbers travel between peers: neither may change.
enum class MaskID : int
{
	Error = 0,
	None = 10,
	Marlow = 20,
	Rigby = 30,
	Linnet = 40,
	Tovar = 50,
	Penrose = 60,
	Kessel = 70,
	SwatGraveBreaker = 80,
	SwatCrime = 90,
	SwatCalaveritas = 100,
	SwatOrder = 110,
	SwatSamurai = 120,
	SwatVantorSecurity = 130,
	SwatVantorAET = 140,
	SwatNightBeast = 150
};

// A mask's models are named by one of these and the id's name.
inline constexpr const char* FPV_MASK_PREFIX = "FPV_Mask_";
inline constexpr const char* T3PV_MASK_PREFIX = "3PV_Mask_";
inline constexpr const char* MENU_MASK_PREFIX = "Menu_Mask_";
inline constexpr float WOMAN_MASK_SCALE = 0.93f;

// What players can choose.
const std::vector<MaskID>& MaskList();
const std::vector<MaskID>& MaskListHeisters();
const std::vector<MaskID>& MaskListCops();

// In the language of the first use. The id's own name when it has no text key.
std::string GetName(MaskID inMask);

} // namespace MaskDefs

template <>
struct engine::EnumRange<MaskDefs::MaskID>
{
	static constexpr int MIN = 0;
	static constexpr int MAX = 150;
};
