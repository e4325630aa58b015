#pragma once

#include <cstdint>

// Bots fight, die in the middle of whatever they do, and return; two players keep out of it and look at them. Whoever
// lives must be seen to do what he does, with the gun that he has, and no trace of his last death. Lasts so many
// seconds of the game's time.
void WatchBots(std::uint64_t inSeed, double inSeconds);
