#pragma once

#include <cstdint>

// Runs a match in which bots fight, die in the middle of any action and respawn, while two players only watch. Clients
// must show each living bot with its current action and weapon, and without traces of its last death. Takes inSeconds
// of game time.
void WatchBots(std::uint64_t inSeed, double inSeconds);
