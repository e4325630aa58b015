#pragma once

namespace MultiplayerDefs
{
enum class Side : int;
}

// Fills the places that no player takes.
class GameModeAIManager
{
public:
	// Which of the lobby's eight bots is a side's next one, after so many. Teams keep theirs when they change sides. -1
	// when there is none.
	static int GetSideIndex(int inCountOfSide, MultiplayerDefs::Side inSide, bool inIsSidesSwitched);
};
