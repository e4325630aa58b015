#pragma once

#include "game/defs/items/ArmorDefs.h"

#include <string>

class PlayerData;

// Players' records as pages to read, for authors of the game's data.
namespace CharacterSheet
{

// Who it is, what it carries with the figures that count in a fight, and what it can do.
std::string Write(const PlayerData& inPlayer, ArmorDefs::ArmorID inArmor);

// Every character that players can choose, armed from the data with whatever upgrades fit its weapons.
std::string WriteAll();

} // namespace CharacterSheet
