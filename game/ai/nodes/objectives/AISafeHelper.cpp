#include "game/ai/nodes/objectives/AISafeHelper.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/ai/framework/CircularBuffer.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>
#include <stdexcept>

namespace
{

// Of the two sides, from match to match.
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

bool AISafeHelper::IsDrillPriority(const Drill& inDrill, MultiplayerDefs::Side inSide)
{
	using enum Drill::DrillState;
	const Drill::DrillState state = inDrill.State();
	switch (inSide)
	{
	case MultiplayerDefs::Side::NoSide:
		return false;
	case MultiplayerDefs::Side::SideRed:
		return state == Waiting || state == Jammed || state == Jamming;
	case MultiplayerDefs::Side::SideBlue:
		return state == Drilling || state == Placing;
	}
	throw std::out_of_range("inSide");
}

bool AISafeHelper::IsSomeOtherDrillMoreInteresting(const Drill& inRecommendedDrill, MultiplayerDefs::Side inSide)
{
	const auto& drills = ChosenDrills();
	return std::any_of(drills.begin(), drills.end(), [&](const engine::Ref<Drill>& inDrill) {
		return inDrill && inDrill != &inRecommendedDrill && IsDrillPriority(*inDrill, inSide);
	});
}

const std::vector<engine::Ref<Drill>>& AISafeHelper::ChosenDrills()
{
	static const std::vector<engine::Ref<Drill>> NONE;
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	return mode != nullptr ? mode->ChosenDrills() : NONE;
}
