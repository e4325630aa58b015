#pragma once

#include "game/match/heist/Drill.h"

#include <initializer_list>
#include <vector>

class HumanMemory;

namespace MultiplayerDefs
{
enum class Side : int;
}

// Queries about safes and their drills for behaviour nodes, and the random choice of a safe for each side.
namespace AISafeHelper
{

// Metres.
inline constexpr float AT_SAFE = 2.0f;
inline constexpr float STEP_TO_STOP = 0.5f;

// Sets the number of safes for the random index. Only the first call in a process has an effect.
void Init(int inSafeCount);
bool IsInitialized();
// Returns a random index that differs from the side's last ones if possible.
int GetNonRepeatingRandomSafeIndex(bool inSideA);

// Whether inState is in the side's list: the crew is red, the police are blue. Returns false for NoSide.
bool IsForSide(MultiplayerDefs::Side inSide, Drill::DrillState inState,
               std::initializer_list<Drill::DrillState> inForCrew,
               std::initializer_list<Drill::DrillState> inForPolice);
// Whether the side has something to do there.
bool IsDrillPriority(const Drill& inDrill, MultiplayerDefs::Side inSide);
bool IsSomeOtherDrillMoreInteresting(const HumanMemory& inMemory, const Drill& inRecommendedDrill);
// Whether the side has something to do there and no teammate is near.
bool IsUnattended(const HumanMemory& inMemory, const Drill& inDrill);

// Drills of the current match. Empty without a match.
const std::vector<engine::Ref<Drill>>& ChosenDrills();
// The chosen drills that matter now: none between the rounds, and no lost ones in extra time.
std::vector<Drill*> DrillsInUse();

// --- For one character ---

Drill* RecommendedDrillOf(const HumanMemory& inMemory);
float DistanceTo(const HumanMemory& inMemory, const Drill& inDrill);
engine::Vector3 DirectionTo(const HumanMemory& inMemory, const Drill& inDrill);
MultiplayerDefs::Side SideOf(const HumanMemory& inMemory);

} // namespace AISafeHelper
