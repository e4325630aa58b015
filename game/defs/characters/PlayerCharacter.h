#pragma once

#include "engine/core/EnumNames.h"

namespace PlayerDefs
{

// Names are catalogue item ids and parts of asset names, numbers travel between peers: neither may change. Crew
// from 1, police from 100, heavy units from 200.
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
