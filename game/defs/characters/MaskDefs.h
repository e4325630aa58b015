#pragma once

#include "engine/core/EnumNames.h"

#include <string>
#include <vector>

// The masks of the crew and the helmets of the police.
namespace MaskDefs
{

// The names are catalogue item IDs and parts of asset names, and the numbers are sent over the network: neither may
// change.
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

// Prefixes of a mask's model names. The name of its ID follows.
inline constexpr const char* FPV_MASK_PREFIX = "FPV_Mask_";
inline constexpr const char* T3PV_MASK_PREFIX = "3PV_Mask_";
inline constexpr const char* MENU_MASK_PREFIX = "Menu_Mask_";
inline constexpr float WOMAN_MASK_SCALE = 0.93f;

// What players can choose.
const std::vector<MaskID>& MaskList();
const std::vector<MaskID>& MaskListHeisters();
const std::vector<MaskID>& MaskListCops();

// Returns the name in the language of the first call, or the name of the ID if it has no text key.
std::string GetName(MaskID inMask);

} // namespace MaskDefs

template <>
struct engine::EnumRange<MaskDefs::MaskID>
{
	static constexpr int MIN = 0;
	static constexpr int MAX = 150;
};
