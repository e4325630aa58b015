#pragma once

#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"

// Wants to shoot a mine that the character sees before it, when the blast will reach no friend. It does not always
// notice it.
class DesireAttackTripMine final : public HumanDesire
{
public:
	DesireAttackTripMine(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	BasicBrain* GetTarget();
	bool IsSeen(const BasicBrain& inMine) const;
	bool IsAnyFriendClose(const BasicBrain& inMine);

	int m_Desirability;
	TeamAIManager::DistanceList m_CachedResult;
};

class BehaviorAttackTripMine final : public HumanBehavior
{
public:
	explicit BehaviorAttackTripMine(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};
