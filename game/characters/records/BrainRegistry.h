#pragma once

#include "engine/core/Event.h"
#include "game/defs/match/TeamAIDefs.h"

#include <array>
#include <vector>

class BasicBrain;

// Registry of all active brains by side. TeamAIManager adds searches and squads.
class BrainRegistry
{
public:
	engine::Event<BasicBrain&> OnBrainRegistered;
	engine::Event<BasicBrain&> OnBrainUnregistered;

	BrainRegistry();

	// Returns the latest one, or nullptr.
	static const BrainRegistry* Current() { return s_Current; }

	void UnregisterBrain(BasicBrain& inBrain);

	// Appends the brains to the list.
	void GetBrains(TeamAIDefs::Side inSide, std::vector<BasicBrain*>& outResult) const;
	template <class Visit>
	void IterateThroughBrainsFromSide(TeamAIDefs::Side inSide, Visit inVisit) const
	{
		for (const engine::Ref<BasicBrain>& brain : m_Sides.at(static_cast<std::size_t>(inSide)))
		{
			if (brain)
			{
				inVisit(*brain);
			}
		}
	}
	template <class Visit>
	void IterateThroughAllBrains(Visit inVisit) const
	{
		for (int side = 0; side < TeamAIDefs::SIDE_COUNT; ++side)
		{
			IterateThroughBrainsFromSide(static_cast<TeamAIDefs::Side>(side), inVisit);
		}
	}

protected:
	~BrainRegistry();

	void RegisterBrain(BasicBrain& inBrain);

private:
	using BrainList = std::vector<engine::Ref<BasicBrain>>;

	BrainList& ListOf(const BasicBrain& inBrain);

	static inline BrainRegistry* s_Current = nullptr;

	std::array<BrainList, TeamAIDefs::SIDE_COUNT> m_Sides; // in the order of their registration
};
