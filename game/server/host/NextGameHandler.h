#pragma once

// Settings of this process's next match.
struct NextGameHandler
{
	static constexpr int NumberOfMaps = 4; // unused; see `GameDefs::MAP_NAMES`

	static inline bool StartRandomGameModeFlag = false; // starts immediately, without the menu
	static inline int LastMapIndex = -1;                // chosen in the menu
	static inline bool IsRejoinedMatch = false;         // joins a running match with the mask on
};
