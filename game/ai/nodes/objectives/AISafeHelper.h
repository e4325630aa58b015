#pragma once

#include "game/match/heist/Drill.h"

#include <initializer_list>
#include <vector>

class HumanMemory;

namespace MultiplayerDefs
{
enum class Side : int;
}

// What nodes ask about safes, and which one a side should care about.
namespace AISafeHelper
{

// Metres.
inline constexpr float AT_SAFE = 2.0f;
inline constexpr float STEP_TO_STOP = 0.5f;

// Fixes for the whole process from how many safes indices are drawn; only the first call counts.
void Init(int inSafeCount);
bool IsInitialized();
// Differs from the side's last picks as long as there are other safes.
int GetNonRepeatingRandomSafeIndex(bool inSideA);

// One rule for both sides: what the drill must be doing to matter to each.
bool IsForSide(MultiplayerDefs::Side inSide, Drill::DrillState inState,
               std::initializer_list<Drill::DrillState> inForCrew,
               std::initializer_list<Drill::DrillState> inForPolice);
// The side has something to do there.
bool IsDrillPriority(const Drill& inDrill, MultiplayerDefs::Side inSide);
bool IsSomeOtherDrillMoreInteresting(const HumanMemory& inMemory, const Drill& inRecommendedDrill);
// There is work for his side, and none of it is there.
bool IsUnattended(const HumanMemory& inMemory, const Drill& inDrill);

// Those of the match; empty without one.
const std::vector<engine::Ref<Drill>>& ChosenDrills();
// Those of them that matter now: none between the rounds, and in extra time no lost ones.
std::vector<Drill*> DrillsInUse();

// --- One character's ---

Drill* RecommendedDrillOf(const HumanMemory& inMemory);
float DistanceTo(const HumanMemory& inMemory, const Drill& inDrill);
engine::Vector3 DirectionTo(const HumanMemory& inMemory, const Drill& inDrill);
MultiplayerDefs::Side SideOf(const HumanMemory& inMemory);

} // namespace AISafeHelper
