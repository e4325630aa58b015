#pragma once

#include "game/backend/Rarity.h"

#include <string>

// What the backend tells of the game as a whole. As long as it has told nothing, the game's own tables answer.
class PfGameData
{
public:
	// Of a character or item by its id's name; `Standard` for what is nowhere listed.
	static Rarity GetRarity(const std::string& inName);
};
