#pragma once

struct PlayerFields;
struct TitleFields;

// Write access to the data of `PfPlayerData` and `PfGameData`, for `game/backend` and tests only; `tools/check-layers`
// enforces that. All other code calls the operations of `PfPlayerData`.
struct WritableAccount
{
	static PlayerFields& Player;
	static TitleFields& Title;

	// Restores the state before the first login.
	static void Reset();
};
