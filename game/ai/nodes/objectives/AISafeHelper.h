#pragma once

#include "game/match/heist/Drill.h"

namespace MultiplayerDefs
{
enum class Side : int;
}

// Which safe a side should care about.
namespace AISafeHelper
{

// Fixes for the whole process from how many safes indices are drawn; only the first call counts.
void Init(int inSafeCount);
bool IsInitialized();
// Differs from the side's last picks as long as there are other safes.
int GetNonRepeatingRandomSafeIndex(bool inSideA);

// The side has something to do there.
bool IsDrillPriority(const Drill& inDrill, MultiplayerDefs::Side inSide);
bool IsSomeOtherDrillMoreInteresting(const Drill& inRecommendedDrill, MultiplayerDefs::Side inSide);

// Those of the match; empty without one.
const std::vector<engine::Ref<Drill>>& ChosenDrills();

} // namespace AISafeHelper
