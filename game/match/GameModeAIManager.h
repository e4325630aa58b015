#pragma once

#include "engine/core/Event.h"
#include "game/core/ComponentSingleton.h"
#include "game/match/BotHolder.h"

// Owns the bots of the match.
class GameModeAIManager : public Singletons::ComponentSingleton<GameModeAIManager>
{
public:
	using BotHolder = ::BotHolder;

	// Its character stands there.
	engine::Event<BotHolder&> OnAICreated;
	engine::Event<BotHolder&> OnAIDestroyed;
};
