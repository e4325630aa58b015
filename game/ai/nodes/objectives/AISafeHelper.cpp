#include "game/ai/nodes/objectives/AISafeHelper.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/ai/framework/CircularBuffer.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>
#include <stdexcept>

using DrillState = Drill::DrillState;
using MultiplayerDefs::Side;

namespace
{

// The safes last chosen at random for each side, by index. Kept from match to match.
std::vector<CircularBuffer<int>> g_PreviousStatesList;
int g_SafeCount = 0;

} // namespace

void AISafeHelper::Init(int inSafeCount)
{
	if (!IsInitialized())
	{
		g_SafeCount = inSafeCount;
		g_PreviousStatesList.assign(2, CircularBuffer<int>(std::max(1, inSafeCount - 1), -1));
	}
}

bool AISafeHelper::IsInitialized()
{
	return !g_PreviousStatesList.empty();
}

int AISafeHelper::GetNonRepeatingRandomSafeIndex(bool inSideA)
{
	CircularBuffer<int>& previous = g_PreviousStatesList[inSideA ? 0 : 1];
	const int tries = g_SafeCount * g_SafeCount * g_SafeCount + 1;
	int index = 0;
	for (int i = 0; i < tries; ++i)
	{
		index = engine::Random::Range(0, g_SafeCount);
		if (!previous.DoLastNItemsContain(g_SafeCount, index))
		{
			previous.Add(index);
			return index;
		}
	}
	engine::Log::Information(std::string("Fallback, giving ") + (inSideA ? "sideA" : "sideB") +
	                         " random initial safe index: " + std::to_string(index));
	return index;
}

bool AISafeHelper::IsForSide(Side inSide, DrillState inState, std::initializer_list<DrillState> inForCrew,
                             std::initializer_list<DrillState> inForPolice)
{
	const auto isOneOf = [inState](std::initializer_list<DrillState> inStates) {
		return std::find(inStates.begin(), inStates.end(), inState) != inStates.end();
	};
	switch (inSide)
	{
	case Side::NoSide:
		return false;
	case Side::SideRed:
		return isOneOf(inForCrew);
	case Side::SideBlue:
		return isOneOf(inForPolice);
	}
	throw std::out_of_range("inSide");
}

bool AISafeHelper::IsDrillPriority(const Drill& inDrill, Side inSide)
{
	return !inDrill.IsOutOfPlay() &&
	       IsForSide(inSide, inDrill.State(), {DrillState::Waiting, DrillState::Jammed, DrillState::Jamming},
	                 {DrillState::Drilling, DrillState::Placing});
}

bool AISafeHelper::IsSomeOtherDrillMoreInteresting(const HumanMemory& inMemory, const Drill& inRecommendedDrill)
{
	const auto& drills = ChosenDrills();
	return std::any_of(drills.begin(), drills.end(), [&](const engine::Ref<Drill>& inDrill) {
		return inDrill && inDrill != &inRecommendedDrill && IsUnattended(inMemory, *inDrill);
	});
}

bool AISafeHelper::IsUnattended(const HumanMemory& inMemory, const Drill& inDrill)
{
	return IsDrillPriority(inDrill, SideOf(inMemory)) &&
	       !AIUtils::IsAnyOfBrainsNearSafe(inMemory, AT_SAFE, inDrill, true);
}

const std::vector<engine::Ref<Drill>>& AISafeHelper::ChosenDrills()
{
	static const std::vector<engine::Ref<Drill>> NONE;
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	return mode != nullptr ? mode->ChosenDrills() : NONE;
}

std::vector<Drill*> AISafeHelper::DrillsInUse()
{
	std::vector<Drill*> drills;
	for (const engine::Ref<Drill>& drill : ChosenDrills())
	{
		if (drill && drill->State() != DrillState::Initialize && !drill->IsOutOfPlay())
		{
			drills.push_back(drill.Get());
		}
	}
	return drills;
}

Drill* AISafeHelper::RecommendedDrillOf(const HumanMemory& inMemory)
{
	return inMemory.Targets.RecommendedDrill.Value().Get();
}

float AISafeHelper::DistanceTo(const HumanMemory& inMemory, const Drill& inDrill)
{
	return engine::Distance(RootPositionOf(inMemory), inDrill.Holder().Position());
}

engine::Vector3 AISafeHelper::DirectionTo(const HumanMemory& inMemory, const Drill& inDrill)
{
	return (inDrill.Holder().Position() - RootPositionOf(inMemory)).Normalized();
}

Side AISafeHelper::SideOf(const HumanMemory& inMemory)
{
	return inMemory.HumanBrain ? inMemory.HumanBrain->Side : Side::NoSide;
}
