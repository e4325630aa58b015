#pragma once

// What the next match of this process is to be.
struct NextGameHandler
{
	static constexpr int NumberOfMaps = 4; // changes nothing: the maps are `GameDefs::MAP_NAMES`

	static inline bool StartRandomGameModeFlag = false; // at once, without the menu
	static inline int LastMapIndex = -1;                // chosen in the menu
	static inline bool IsRejoinedMatch = false;         // he comes into the middle of it, with his mask on
};
