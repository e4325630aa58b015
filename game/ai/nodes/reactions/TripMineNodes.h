#pragma once

#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"

class TripMineProjectile;

// Wants to shoot a mine that the character sees ahead, unless a teammate is in the blast radius. Notices the mine only
// with some probability.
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

// Wants to get away from a friendly mine as soon as an enemy is about to trigger it, because the blast also hurts
// teammates.
class DesireLeaveTripMine final : public HumanDesire
{
public:
	DesireLeaveTripMine(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	bool IsEnemyComing(const TripMineProjectile& inMine) const;
	bool IsEnemyAtHand(const TripMineProjectile& inMine) const;
	TeamAIManager::DistanceList FindEnemies(const TripMineProjectile& inMine, float inBeyond) const;

	int m_Desirability;
	double m_WaitsSince = -1.0; // game time
};

class BehaviorAttackTripMine final : public HumanBehavior
{
public:
	explicit BehaviorAttackTripMine(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;
};

// Leaves the blast radius, rather away from the enemy than past them, and waits there.
class BehaviorLeaveTripMine final : public HumanBehavior
{
public:
	explicit BehaviorLeaveTripMine(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;

private:
	engine::Vector3 FindShelter(const engine::Vector3& inMine, float inDistance) const;
};
