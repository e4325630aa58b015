#pragma once

#include "engine/core/EnumNames.h"

namespace PlayerDefs
{

// The names are catalogue item IDs and parts of asset names, and the numbers are sent over the network: neither may
// change. Heisters start at 1, police officers at 100, heavy units at 200.
enum class PlayerCharacter : int
{
	Unknown = 0,
	Marlow = 1,
	Rigby = 2,
	Kessel = 3,
	Penrose = 4,
	Corwyn = 10,
	NoraVance = 100,
	OwenTrask = 101,
	LuciaMarr = 102,
	VictorHale = 103,
	Bulldozer = 200,
	Gravebreaker = 201
};

} // namespace PlayerDefs

template <>
struct engine::EnumRange<PlayerDefs::PlayerCharacter>
{
	static constexpr int MIN = 0;
	static constexpr int MAX = 201;
};
