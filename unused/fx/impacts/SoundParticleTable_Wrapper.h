#pragma once

#include "game/fx/impacts/SoundParticleTable.h"

// Table of impact effects, as the game loads it.
struct SoundParticleTable_Wrapper : SoundParticleTable::Table
{
};
