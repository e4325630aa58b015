#pragma once

#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"

// Where `game/backend` writes what everybody can read; tests that play its part do as well. All others ask
// `PfPlayerData` for an operation, and `tools/check-layers` turns them away here.
struct WritableAccount
{
	static constexpr PlayerFields& Player = PfPlayerData::s_Data;
	static constexpr TitleFields& Title = PfGameData::s_Data;

	// As before the first login.
	static void Reset()
	{
		Player = {};
		Title = {};
	}
};
