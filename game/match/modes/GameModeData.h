#pragma once

// Type of game in the current scene.
class GameModeData
{
public:
	// Player versus player (PvP). Set by every game mode on creation.
	static bool IsPvpMultiplayer() { return s_IsPvpMultiplayer; }
	static void SetIsPvpMultiplayer(bool inIsPvp) { s_IsPvpMultiplayer = inIsPvp; }

private:
	static inline bool s_IsPvpMultiplayer = false;
};
