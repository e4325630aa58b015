#pragma once

#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"

// Write access to the data of `PfPlayerData` and `PfGameData`, for `game/backend` and tests only; `tools/check-layers`
// enforces that. All other code calls the operations of `PfPlayerData`.
struct WritableAccount
{
	static constexpr PlayerFields& Player = PfPlayerData::s_Data;
	static constexpr TitleFields& Title = PfGameData::s_Data;

	// Restores the state before the first login.
	static void Reset()
	{
		Player = {};
		Title = {};
	}
};
