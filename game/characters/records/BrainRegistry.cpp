#include "game/characters/records/BrainRegistry.h"

#include "game/characters/records/BasicBrain.h"

#include <algorithm>

BrainRegistry::BrainRegistry()
{
	s_Current = this;
}

BrainRegistry::~BrainRegistry()
{
	if (s_Current == this)
	{
		s_Current = nullptr;
	}
}

BrainRegistry::BrainList& BrainRegistry::ListOf(const BasicBrain& inBrain)
{
	return m_Sides.at(static_cast<std::size_t>(inBrain.GetID().Side));
}

void BrainRegistry::RegisterBrain(BasicBrain& inBrain)
{
	ListOf(inBrain).emplace_back(inBrain);
	OnBrainRegistered(inBrain);
}

void BrainRegistry::UnregisterBrain(BasicBrain& inBrain)
{
	BrainList& brains = ListOf(inBrain);
	const auto found = std::find_if(brains.begin(), brains.end(),
	                                [&](const engine::Ref<BasicBrain>& inEach) { return inEach.Get() == &inBrain; });
	if (found != brains.end())
	{
		brains.erase(found);
	}
	OnBrainUnregistered(inBrain);
}

void BrainRegistry::GetBrains(TeamAIDefs::Side inSide, std::vector<BasicBrain*>& outResult) const
{
	IterateThroughBrainsFromSide(inSide, [&](BasicBrain& inBrain) { outResult.push_back(&inBrain); });
}
