#pragma once

// What kind of game the scene runs.
class GameModeData
{
public:
	// Players against players: every game mode says so when it wakes.
	static bool IsPvpMultiplayer() { return s_IsPvpMultiplayer; }
	static void SetIsPvpMultiplayer(bool inIsPvp) { s_IsPvpMultiplayer = inIsPvp; }

private:
	static inline bool s_IsPvpMultiplayer = false;
};
