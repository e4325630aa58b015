#pragma once

#include "engine/core/Event.h"
#include "game/core/ComponentSingleton.h"
#include "game/match/BotHolder.h"

namespace MultiplayerDefs
{
enum class Side : int;
}

// Owns the bots of the match.
class GameModeAIManager : public Singletons::ComponentSingleton<GameModeAIManager>
{
public:
	using BotHolder = ::BotHolder;

	// Which of the lobby's eight bots is a side's next one, after so many. Teams keep theirs when they change sides. -1
	// when there is none.
	static int GetSideIndex(int inCountOfSide, MultiplayerDefs::Side inSide, bool inIsSidesSwitched);

	// Its character stands there.
	engine::Event<BotHolder&> OnAICreated;
	engine::Event<BotHolder&> OnAIDestroyed;
};
